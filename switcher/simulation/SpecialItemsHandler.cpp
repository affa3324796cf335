/*
 * Queues activations of power-ups and sets them off in Tick. TryActivateItem, TryMergeItems and
 * ActivateAsync check the items, mark them and add a request; Tick takes each request out, checks
 * its target again and then starts a single power-up or a pair. The mark on an item and its
 * request belong together, so a request that comes to nothing has the marks of the items it still
 * finds cleared.
 */
#include "switcher/simulation/SpecialItemsHandler.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/PowerUpActivation.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/ItemSwapper.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

SpecialItemsHandler::SpecialItemsHandler(CellGrid& grid, GridIdleStateHandler& idleState,
                                         IInteractionContext& context)
    : _grid(grid)
    , _idleState(idleState)
    , _context(context)
{
}

SpecialItemsHandler::Request& SpecialItemsHandler::Add(GridItem& item, GridCoordinate coordinate,
                                                       GridCoordinate other)
{
    _grid.SetStateOnItem(item, GridItemState::MarkedForActivation);
    _requests.push_back(std::make_unique<Request>());
    _requests.back()->Target = coordinate;
    _requests.back()->Other = other;
    return *_requests.back();
}

bool SpecialItemsHandler::TryActivateItem(GridCoordinate coordinate, GridCoordinate swappedCoordinate)
{
    if (!CanFire(_grid, coordinate))
        return false;
    Add(*_grid.GetItem(coordinate), coordinate, swappedCoordinate);
    return true;
}

// One request stands for the pair. The second item's cell is the target, and the first item's cell
// is kept in Other, where Tick puts the first item back if the pair cannot go off.
bool SpecialItemsHandler::TryMergeItems(const SwapRequest& swap)
{
    if (!swap.FirstItem || !swap.FirstItem->CanActivate() || !swap.SecondItem ||
        !swap.SecondItem->CanActivate())
        return false;
    _grid.SetStateOnItem(*swap.FirstItem, GridItemState::MarkedForActivation);
    Request& request = Add(*swap.SecondItem, swap.SecondPosition, swap.FirstPosition);
    request.TargetItem = swap.SecondItem;
    request.MergedItem = swap.FirstItem;
    return true;
}

Engine::Task<> SpecialItemsHandler::ActivateAsync(GridCoordinate coordinate)
{
    GridItem* item = _grid.GetItem(coordinate);
    if (!item || !item->CanActivate())
        co_return;
    Request& request = Add(*item, coordinate, GridCoordinate::Null);
    // Tick completes TakenUp on either outcome, before the request is destroyed.
    co_await request.TakenUp;
}

void SpecialItemsHandler::Tick()
{
    // The newest first. What the power-ups queue at once waits for the next tick.
    for (std::size_t i = _requests.size(); i-- > 0;)
    {
        // Taken out of the queue before anything runs. Of three requests, index 2 goes first; what
        // it queues lands at index 2 again, and the loop goes on with index 1, so the new one is
        // not reached.
        const std::unique_ptr<Request> request = std::move(_requests[i]);
        _requests.erase(_requests.begin() + static_cast<std::ptrdiff_t>(i));
        // Looked up afresh, because the cell may have changed while the request waited.
        GridItem* item = _grid.GetItem(request->Target);
        const bool isDue = item && item->CanActivate();
        request->TakenUp.Complete();
        if (!isDue)
        {
            // A colour bomb was faster, and will set it off. What was dragged onto it goes back.
            if (item)
                _grid.ClearStateOnItem(*item, GridItemState::MarkedForActivation);
            if (request->MergedItem)
            {
                _grid.ClearStateOnItem(*request->MergedItem, GridItemState::MarkedForActivation);
                request->MergedItem->PlaceAt(request->Other);
            }
            continue;
        }
        _idleState.SetStateChanged();
        if (request->MergedItem)
            ActivateCombo({request->TargetItem, request->Target, request->MergedItem, request->Other},
                          _context);
        else
        {
            ActivatePowerUp(*item, request->Target, request->Other, _context);
            SpecialItemActivated.Raise(*item);
        }
    }
}

void SpecialItemsHandler::TriggerSpecialItemTriggered(GridItem& item)
{
    // Works as a switch: the first call for a line blast finds nothing to erase and adds it, the
    // second erases it. An unpaired call would leave its pointer in the list.
    if (item.Type == GridItemType::LineblastHorizontal || item.Type == GridItemType::LineblastVertical)
        if (std::erase(_activeLineblasts, &item) == 0)
            _activeLineblasts.push_back(&item);
    SpecialItemTriggered.Raise(item);
}

} // namespace Vorsk::Switcher
