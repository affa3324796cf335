#include "switcher/simulation/CellProcessor.h"

#include "switcher/board/CellGrid.h"
#include "switcher/simulation/GridIdleStateHandler.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

CellProcessor::CellProcessor(CellGrid& grid, IInteractionContext& context, GridIdleStateHandler& idleState)
    : _grid(grid)
    , _context(context)
    , _idleState(idleState)
{
}

int CellProcessor::PickGroupIndex(const HitOptions& options)
{
    if (options.IndexOverride != -1)
        return options.IndexOverride;
    return options.KeepLastIndex ? IndexCounter : ++IndexCounter;
}

void CellProcessor::Queue(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                          GridItem* targetItem, GridItemOp op, const HitOptions& options)
{
    _requests.push_back({{op, source, sourceItem, target, PickGroupIndex(options), {}},
                         targetItem,
                         options.KeepRequestOverTicks,
                         options.TicksToActivation});
}

void CellProcessor::AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                      GridItemOp op, HitOptions options)
{
    if (_grid.IsInsideGrid(target))
        Queue(source, sourceItem, target, nullptr, op, options);
}

void CellProcessor::AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridItem& target,
                                      GridItemOp op, HitOptions options)
{
    if (_grid.FindItemCell(&target).Cell)
        Queue(source, sourceItem, GridCoordinate::Null, &target, op, options);
}

void CellProcessor::AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem,
                                             GridCoordinate target, GridItemOp op, HitOptions options)
{
    const int groupIndex = PickGroupIndex(options);
    const GridCell* cell = _grid.Get(target);
    if (cell && !cell->NonInteractable)
        Deliver({op, source, sourceItem, target, groupIndex, {}}, options.KeepRequestOverTicks == 0);
}

bool CellProcessor::HasProcessRequest(GridCoordinate target) const
{
    return _grid.IsInsideGrid(target) &&
           std::ranges::any_of(_requests, [target](const Request& request)
                               { return request.Operation.TargetCoordinate == target; });
}

void CellProcessor::Tick()
{
    // The newest first. What a reaction queues is appended and waits for the next tick.
    for (std::size_t i = _requests.size(); i-- > 0;)
    {
        _idleState.SetStateChanged();
        if (--_requests[i].TicksToActivation > 0)
            continue;
        Request request = _requests[i];
        _requests.erase(_requests.begin() + static_cast<std::ptrdiff_t>(i));

        if (request.TargetItem)
            request.Operation.TargetCoordinate = ToGridCoord(request.TargetItem->Position);
        const GridCell* cell = _grid.Get(request.Operation.TargetCoordinate);
        if (!cell || cell->NonInteractable)
            continue;
        const bool isLastTry = request.KeepRequestOverTicks == 0;
        if (!Deliver(request.Operation, isLastTry) && !isLastTry)
        {
            --request.KeepRequestOverTicks;
            _requests.push_back(request);
        }
    }
}

bool CellProcessor::Deliver(const ItemOperation& operation, bool isLastTry)
{
    const GridCell& cell = *_grid.Get(operation.TargetCoordinate);
    if (cell.Overlay)
    {
        React(*cell.Overlay, operation);
        return true;
    }
    bool reached = false;
    if (cell.Item && !cell.Item->IsActive())
    {
        React(*cell.Item, operation);
        reached = true;
    }
    else if (!isLastTry)
        return false;

    // The reaction may have taken the item away, or the overlay's owner may have replaced it.
    if (!cell.Base || (cell.Item && !cell.Item->WillBaseBeHit()))
        return reached;
    React(*cell.Base, operation);
    return true;
}

void CellProcessor::React(GridItem& item, const ItemOperation& operation)
{
    _context.Start(item.InteractAsync(operation, _context));
}

} // namespace Vorsk::Switcher
