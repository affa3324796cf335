#pragma once

#include "switcher/board/ItemOperation.h"
#include "switcher/items/IInteractionContext.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;

// Delivers operations to cells. Items never call each other: an explosion, a match or a landing queues what
// it wants another cell to feel, and once a tick every due request reaches the right layer of its cell.
class CellProcessor
{
public:
    CellProcessor(CellGrid& grid, IInteractionContext& context, GridIdleStateHandler& idleState);

    void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridCoordinate target, GridItemOp op,
                           HitOptions options = {});
    // Follows the item.
    void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridItem& target, GridItemOp op,
                           HitOptions options = {});
    // Within the call, and never tried again.
    void AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                  GridItemOp op, HitOptions options = {});

    // Something is on its way to this cell. What follows an item counts nowhere.
    bool HasProcessRequest(GridCoordinate target) const;

    void Tick();

    // Numbers the actions. A multi-cell item reacts once to each.
    int IndexCounter = 0;

private:
    struct Request
    {
        ItemOperation Operation;
        GridItem* TargetItem = nullptr;
        int KeepRequestOverTicks = 0;
        int TicksToActivation = 0;
    };

    int PickGroupIndex(const HitOptions& options);
    void Queue(GridCoordinate source, GridItem* sourceItem, GridCoordinate target, GridItem* targetItem,
               GridItemOp op, const HitOptions& options);
    // Whether it reached anything. Only the last try hits a bare base.
    bool Deliver(const ItemOperation& operation, bool isLastTry);
    void React(GridItem& item, const ItemOperation& operation);

    CellGrid& _grid;
    IInteractionContext& _context;
    GridIdleStateHandler& _idleState;
    std::vector<Request> _requests;
};

} // namespace Vorsk::Switcher
