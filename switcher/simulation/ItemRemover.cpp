/*
 * Takes items, bases and overlays off the board in two steps. TryMark flags the target and
 * announces the start; Remove empties the layer, updates statistics and goals and announces the
 * end. The async calls put a countdown between the two, which Tick runs down before it wakes the
 * waiting flow, while the instant calls do both steps in one go. The mark on the item keeps a
 * second request from taking it again. Items lost per column are counted in the generator's
 * Removals.
 */
#include "switcher/simulation/ItemRemover.h"

#include "switcher/board/MultiGridItem.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/ItemGenerator.h"
#include "switcher/simulation/SwitcherStatCollector.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Of the four items of a block only the one that heads it counts for the goals.
bool CountsForGoals(const GridItem& item)
{
    const auto* multi = dynamic_cast<const MultiGridItem*>(&item);
    return !multi || !multi->Parent || multi->Parent == multi;
}

} // namespace

ItemRemover::ItemRemover(CellGrid& grid, GridIdleStateHandler& idleState, ItemGenerator& generator,
                         IGoalsHandler& goals, SwitcherStatCollector& statistics,
                         const SwitcherSimulationSettings& settings, bool isFullyHeadless)
    : _grid(grid)
    , _idleState(idleState)
    , _generator(generator)
    , _goals(goals)
    , _statistics(statistics)
    , _settings(settings)
    , _isFullyHeadless(isFullyHeadless)
{
}

// Returns a reference to the cell's own pointer, so that Remove can empty the layer through it.
GridItem*& ItemRemover::GetLayer(GridCell& cell, CellLayer layer)
{
    return layer == CellLayer::Item ? cell.Item : layer == CellLayer::Base ? cell.Base : cell.Overlay;
}

// A request for an item looks it up anew each time, since it may have moved to another cell
// between marking and removal. A request for a coordinate stays with its cell.
CellGrid::FoundCell ItemRemover::Find(const Request& request)
{
    if (request.Item)
        return _grid.FindItemCell(request.Item);
    return {_grid.Get(request.Coordinate), request.Coordinate};
}

bool ItemRemover::TryMark(Request& request)
{
    const GridCell* found = Find(request).Cell;
    if (!found || (!found->Item && !found->Base && !found->Overlay))
        return false;
    GridCell& cell = _grid.Edit(*found); // also when just its item is marked: others may slide past it now
    GridItem* item = GetLayer(cell, request.Layer);
    if (item && item->IsStateSet(GridItemState::MarkedForRemoval))
        return false;
    // Comes before the check for an item: a cell can be reserved even if the requested layer is
    // empty, as long as another layer holds something.
    if (request.Options.ReserveCell)
        cell.SetState(GridCellState::CellSpawnReserved, item);
    if (!item)
        return true;
    _grid.SetStateOnItem(*item, GridItemState::MarkedForRemoval);
    // The item will no longer arrive at its target, so that cell is given free for others.
    if (request.Layer == CellLayer::Item && item->TargetCoordinate.HasValue())
        _grid.ClearStateOnCell(item->TargetCoordinate, GridCellState::ToBeOccupied);
    if (!request.Options.TriggerRemovedEvent)
        return true;

    switch (request.Layer)
    {
    case CellLayer::Item:
        ItemRemoveStarted.Raise(*item, request.Options.KeepView);
        break;
    case CellLayer::Base:
        BaseRemoveStarted.Raise(cell, *item);
        break;
    case CellLayer::Overlay:
        OverlayRemoveStarted.Raise(cell, *item);
        break;
    }
    return true;
}

Engine::Task<> ItemRemover::AddAsync(Request wanted)
{
    if (!TryMark(wanted))
        co_return;
    // A negative number of ticks stands for the duration from the settings; zero is kept as it is.
    wanted.TicksToActivation =
        wanted.Options.Ticks >= 0 ? wanted.Options.Ticks : _settings.RemoveCellDuration.Ticks;
    // Held by pointer, so that the Done awaited here stays in place while the vector grows or
    // shrinks.
    Request& request = *_requests.emplace_back(std::make_unique<Request>(std::move(wanted)));
    co_await request.Done;
}

Engine::Task<> ItemRemover::RemoveAsync(GridCoordinate coordinate, CellLayer layer, RemovalOptions options,
                                        GridItemType powerUpAfterwards)
{
    return AddAsync({coordinate, nullptr, layer, options, 0, powerUpAfterwards, {}});
}

Engine::Task<> ItemRemover::RemoveAsync(GridItem& item, CellLayer layer, RemovalOptions options)
{
    return AddAsync({GridCoordinate::Null, &item, layer, options, 0, GridItemType::None, {}});
}

void ItemRemover::RemoveInstant(GridCoordinate coordinate, CellLayer layer, RemovalOptions options)
{
    // The start and end events both come within this call, in that order, and no request is
    // stored.
    Request request{coordinate, nullptr, layer, options, 0, GridItemType::None, {}};
    if (TryMark(request))
        Remove(request);
}

void ItemRemover::RemoveInstant(GridItem& item, CellLayer layer, RemovalOptions options)
{
    Request request{GridCoordinate::Null, &item, layer, options, 0, GridItemType::None, {}};
    if (TryMark(request))
        Remove(request);
}

void ItemRemover::Tick()
{
    // The newest first. What the resumed flows ask for is appended and counts from the next tick.
    for (std::size_t i = _requests.size(); i-- > 0;)
    {
        _idleState.SetStateChanged();
        // A count of 3 is carried out in the third Tick. Counts of 0 and 1 both end in the next
        // one.
        if (--_requests[i]->TicksToActivation > 0)
            continue;
        // Taken out of the list before anything is told, because listeners and resumed flows may
        // add requests and move the vector's contents. The local pointer keeps the request alive
        // until the end of the pass.
        const std::unique_ptr<Request> request = std::move(_requests[i]);
        _requests.erase(_requests.begin() + static_cast<std::ptrdiff_t>(i));
        Remove(*request);
        request->Done.Complete();
        // Only requests for a coordinate carry a power-up. It comes after Remove, which has
        // emptied the layer by then.
        if (request->PowerUpAfterwards != GridItemType::None)
            _generator.GenerateNewItem(request->Coordinate, request->PowerUpAfterwards, GridColor::None);
    }
}

// Does nothing when the item has left the grid or the layer is empty, so nothing is counted for
// it.
void ItemRemover::Remove(const Request& request)
{
    const auto [cell, coordinate] = Find(request);
    GridItem* item = cell ? std::exchange(GetLayer(_grid.Edit(*cell), request.Layer), nullptr) : nullptr;
    if (!item)
        return;
    // Statistics take every item, each part of a block included; the goals are more selective.
    // Types of IndirectCollection lower a goal here only in a fully headless run.
    _statistics.CollectItem(item->Type, item->Color);
    if ((!IndirectCollection(item->Type) || _isFullyHeadless) && CountsForGoals(*item))
        _goals.Decrement(item->Type, item->Color);
    if (request.Options.TriggerRemovedEvent)
    {
        if (request.Layer == CellLayer::Item)
            ItemRemoved.Raise(*item, request.Options.KeepView);
        else
            (request.Layer == CellLayer::Base ? BaseRemoved : OverlayRemoved).Raise(*cell, *item);
    }
    if (request.Layer != CellLayer::Item)
        return;
    // Bases and overlays have returned above: the column count and PieceRemoved concern the item
    // layer alone.
    ++_generator.Removals.RemovedItemsPerColumn[coordinate.X];
    if (item->IsPiece())
        PieceRemoved.Raise(coordinate, item->Color, item->IsStateSet(GridItemState::Intent));
}

} // namespace Vorsk::Switcher
