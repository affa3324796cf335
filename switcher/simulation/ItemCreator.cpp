/*
 * Makes items and puts them into the grid, either at once or through a queue. A coroutine that
 * asks for an item adds a request and sleeps on its completion; Tick creates the item and
 * completes the request. What the pet board throws over goes around this queue, and its
 * interaction is started as soon as the item exists.
 */
#include "switcher/simulation/ItemCreator.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/ItemStore.h"
#include "switcher/items/IInteractionContext.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Whether an item thrown over an area may land here.
bool CanTake(const GridCell& cell, GridItemType type)
{
    // An overlay type needs nothing beneath it; other types need a base or an item that isn't
    // falling. A falling item over a base is therefore no obstacle.
    return !cell.Overlay && !cell.IsVoid() &&
           (HasItemAttribute(type, GridItemType::Overlay) || (cell.Item && !cell.Item->IsFalling()) ||
            cell.Base);
}

} // namespace

ItemCreator::ItemCreator(CellGrid& grid, IItemFactory& items, IInteractionContext& context)
    : _grid(grid)
    , _items(items)
    , _context(context)
{
}

Engine::Task<GridItem*> ItemCreator::AddAsync(GridCoordinate coordinate, GridItemType type, GridColor color,
                                              bool isBase)
{
    auto request = std::make_unique<Request>(Request{coordinate, type, color, isBase, {}});
    // The reference outlasts the move below, as the request lives on the heap and the vector holds
    // only its pointer.
    Engine::Completion<GridItem*>& created = request->Created;
    _requests.push_back(std::move(request));
    co_return co_await created;
}

Engine::Task<GridItem*> ItemCreator::CreateItemAsync(GridCoordinate coordinate, GridItemType type,
                                                     GridColor color)
{
    return AddAsync(coordinate, type, color, false);
}

Engine::Task<GridItem*> ItemCreator::CreateBaseAsync(GridCoordinate coordinate, GridItemType type)
{
    return AddAsync(coordinate, type, GridColor::None, true);
}

void ItemCreator::Tick()
{
    // Running from last to first, an erase doesn't shift the requests still to come, and any that
    // are added meanwhile at the end wait for the next Tick.
    for (std::size_t i = _requests.size(); i-- > 0;)
    {
        // Owned here until the pass ends, as the Completion used below is a member of the request.
        const std::unique_ptr<Request> request = std::move(_requests[i]);
        _requests.erase(_requests.begin() + static_cast<std::ptrdiff_t>(i));
        GridItem& item = request->IsBase ? CreateBase(request->Coordinate, request->Type)
                                         : CreateItem(request->Coordinate, request->Type, request->Color);
        // After the level is won, every power-up goes off as soon as it exists.
        if (item.IsPowerUp() && _context.IsEndSequenceRunning())
            _context.AddProcessRequestInstant(request->Coordinate, &item, item, GridItemOp::Damage);
        request->Created.Complete(&item);
    }
}

GridItem& ItemCreator::CreateItem(GridCoordinate coordinate, GridItemType type, GridColor color,
                                  GridItemConfig config, GridItemState state)
{
    GridItem& item = _items.Create(type, color, config);
    item.PlaceAt(coordinate);
    _grid.SetStateOnItem(item, state);
    // Without a cell at the coordinate the item is still created, announced and returned.
    if (GridCell* cell = _grid.Edit(coordinate))
    {
        // A cell left as ToBeOccupied would go on refusing ice in CreateItemFromZandor.
        cell->ClearState(GridCellState::ToBeOccupied);
        cell->ClearState(GridCellState::CellSpawnReserved);
        cell->Item = &item;
    }
    ItemCreated.Raise(coordinate, item);
    return item;
}

GridItem& ItemCreator::CreateBase(GridCoordinate coordinate, GridItemType type, GridItemConfig config)
{
    GridItem& item = _items.Create(type, GridColor::None, config);
    item.PlaceAt(coordinate);
    // Only the base slot is filled; the cell's item and its reservations stay as they are.
    if (GridCell* cell = _grid.Edit(coordinate))
        cell->Base = &item;
    ItemCreated.Raise(coordinate, item);
    return item;
}

GridItem& ItemCreator::CreateItemOutsideGrid(GridCoordinate coordinate, GridItemType type)
{
    GridItem& item = _items.Create(type, GridColor::None, GridItemConfig::Default);
    // The item is neither placed nor given a cell; the coordinate, such as (-1, 4) for a rocket,
    // goes only to the event.
    ItemCreatedOutsideGrid.Raise(coordinate, item);
    return item;
}

Engine::Task<> ItemCreator::CreateItemFromZandor(GridCoordinate coordinate, GridItemType type, int ticks,
                                                 OperationData data)
{
    if (ticks >= 1)
        co_await _context.WaitForTicks(ticks);

    // Looked up after the wait, because the cell may have changed during those ticks.
    const GridCell* cell = _grid.Get(coordinate);
    const bool isIce = type == GridItemType::Ice;
    // Ice that finds no fit cell is dropped before an item is made; other types go on even where
    // there is no cell.
    if (isIce && (!cell || cell->IsStateSet(GridCellState::ToBeOccupied) || !IsValidItem(*cell)))
        co_return;

    GridItem& item = _items.Create(type, GridColor::None, GridItemConfig::Default);
    if (item.HasItemAttribute(GridItemType::Overlay))
        item.PlaceAt(coordinate);
    ItemCreated.Raise(coordinate, item);
    // The early return has already ruled out a missing cell for ice.
    if (isIce)
        _grid.Edit(coordinate)->Overlay = &item;
    ItemOperation operation{GridItemOp::SpawnedFromPet, coordinate, nullptr, coordinate, -1, data};
    _context.Start(item.InteractAsync(operation, _context));
}

void ItemCreator::CreateItemsFromZandor(GridCoordinate coordinate, GridItemType type, Engine::Vec2f shape)
{
    // shape.x and shape.y are the first and last offset, for columns and rows alike: (-1, 1)
    // covers the 3 by 3 cells around the coordinate. A fraction in shape.x is cut towards zero, so
    // -1.5 also starts at -1.
    for (int i = static_cast<int>(shape.x); static_cast<float>(i) <= shape.y; ++i)
        for (int j = static_cast<int>(shape.x); static_cast<float>(j) <= shape.y; ++j)
        {
            const GridCoordinate place(coordinate.X + i, coordinate.Y + j);
            const GridCell* cell = _grid.Get(place);
            if (!cell || !CanTake(*cell, type))
                continue;
            GridItem& item = _items.Create(type, GridColor::None, GridItemConfig::Health1);
            item.PlaceAt(place);
            ItemCreated.Raise(place, item);
            _grid.Edit(place)->Overlay = &item;
            _context.Start(
                item.InteractAsync({GridItemOp::RebuildTile, place, &item, place, -1, {}}, _context));
        }
}

} // namespace Vorsk::Switcher
