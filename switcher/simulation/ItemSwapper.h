#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;
class GridItem;
class IInteractionContext;
class IMatcher;
class SpawnerGrid;
class SpecialItemsHandler;
class ISwitcherMoves;
class SwitcherStatCollector;
struct SwitcherSimulationSettings;

struct SwapRequest
{
    GridItem* FirstItem = nullptr;
    GridCoordinate FirstPosition;
    GridItem* SecondItem = nullptr; // none in a swap into an empty cell
    GridCoordinate SecondPosition;
    int CurrentTick = 0;
};

// Carries out the player's swipes: moves two items into each other's cells and then decides what that meant:
// a match, a power-up, or nothing, in which case they move back.
class ItemSwapper
{
public:
    ItemSwapper(CellGrid& grid, const IMatcher& matcher, GridIdleStateHandler& idleState,
                SpecialItemsHandler& specialItems, ISwitcherMoves& moves,
                const SwitcherSimulationSettings& settings, IInteractionContext& context,
                const SpawnerGrid& spawners, SwitcherStatCollector& statistics);

    // A swap that the board does not allow is dropped.
    bool TryStartSwap(GridCoordinate first, GridCoordinate second);
    void Tick();

    Engine::Event<GridItem&, GridItem*> ItemSwapStarted;
    Engine::Event<> InvalidSwapWasMade;
    Engine::Event<GridItem&, GridItem&> ItemsMerged;

private:
    void MoveItems(const SwapRequest& swap);
    void MoveItem(GridItem& item, GridCoordinate from, GridCoordinate to, float progress);
    void Finish(const SwapRequest& swap);
    bool FinishMoveStates(const SwapRequest& swap);
    void SwapBack(const SwapRequest& swap);
    void FirePowerUps(const SwapRequest& swap, bool moveTaken);
    void ReachFloor(const SwapRequest& swap);

    CellGrid& _grid;
    const IMatcher& _matcher;
    GridIdleStateHandler& _idleState;
    SpecialItemsHandler& _specialItems;
    ISwitcherMoves& _moves;
    const SwitcherSimulationSettings& _settings;
    IInteractionContext& _context;
    const SpawnerGrid& _spawners;
    SwitcherStatCollector& _statistics;
    std::vector<SwapRequest> _swaps;
};

} // namespace Vorsk::Switcher
