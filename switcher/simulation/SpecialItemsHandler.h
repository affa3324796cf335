#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <memory>
#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;
class GridItem;
class IInteractionContext;
struct SwapRequest;

// The power-up stage: activations by taps, swaps and hits are queued here and set the power-ups off when the
// stage runs. An item that waits in the queue carries MarkedForActivation.
class SpecialItemsHandler
{
public:
    SpecialItemsHandler(CellGrid& grid, GridIdleStateHandler& idleState, IInteractionContext& context);

    // The player's own tap, or swap with the item that now stands on the other cell. False when nothing goes
    // off.
    bool TryActivateItem(GridCoordinate coordinate, GridCoordinate swappedCoordinate = GridCoordinate::Null);
    // Two power-ups swapped onto each other.
    bool TryMergeItems(const SwapRequest& swap);
    // A hit: also under an overlay, and also when the item waits already. Ends when the activation is taken
    // up or has become impossible.
    Engine::Task<> ActivateAsync(GridCoordinate coordinate);

    void Tick();

    // A power-up's effect begins; a line blast says it again when it ends.
    void TriggerSpecialItemTriggered(GridItem& item);
    const std::vector<GridItem*>& GetActiveLineblasts() const { return _activeLineblasts; }

    SpecialItemRegisters Registers;

    Engine::Event<GridItem&> SpecialItemActivated;
    Engine::Event<GridItem&> SpecialItemTriggered;

private:
    struct Request
    {
        GridCoordinate Target;
        GridCoordinate Other = GridCoordinate::Null; // the other cell of the swap
        GridItem* TargetItem = nullptr;              // set for a pair
        GridItem* MergedItem = nullptr;
        Engine::Completion<> TakenUp;
    };
    Request& Add(GridItem& item, GridCoordinate coordinate, GridCoordinate other);

    CellGrid& _grid;
    GridIdleStateHandler& _idleState;
    IInteractionContext& _context;
    std::vector<std::unique_ptr<Request>> _requests;
    std::vector<GridItem*> _activeLineblasts;
};

} // namespace Vorsk::Switcher
