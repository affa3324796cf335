/*
 * Runs the flights of items to a cell of the board. ThrowAsync flies an item that already exists
 * and checks its cell on every tick, while SpawnAndMoveToCellPosition asks its caller for cells
 * and leaves the landing to it. Both reserve their cell in ButterflyActiveTargets, the latter only
 * with Snap, and the random pick and the regular column search leave reserved cells out. A
 * reservation has to be erased on every way out, or the cell stays closed to later flights.
 */
#include "switcher/items/ThrownItems.h"

#include "core/Debug.h"
#include "core/Random.h"
#include "engine/base/Record.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/BottleSpawnerGridItem.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Vorsk::Switcher
{

namespace
{

// While the board has no cell for a thrown item, it is asked again.
constexpr int retries = 10;
// Together with the first search this makes up to 11 searches over 100 ticks.
constexpr int retryTicks = 10;
// While it has none for what an item sends out, too.
constexpr int searchTicks = 3;
constexpr int longestSearch = 10'000; // ticks

GridCoordinate PickCell(IInteractionContext& context, FreeSpaceFindingMode mode)
{
    const CoordinateSet& taken = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    return mode == FreeSpaceFindingMode::StoneThrow
               ? GetAnyValidStoneThrowItem(context.GetCellGrid(), context.GetRandom(), taken)
               : GetAnyValidItem(context.GetCellGrid(), context.GetRandom(), taken);
}

bool CanLand(const CellGrid& grid, FreeSpaceFindingMode mode, GridCoordinate target)
{
    return mode == FreeSpaceFindingMode::StoneThrow ? HoldsFreePiece(grid, target)
                                                    : CheckPositionForValidItem(grid, target);
}

Engine::Task<> ThrowAsync(IInteractionContext& context, FreeSpaceFindingMode mode, int ticks, GridItem& item,
                          OnFlight onSpawn, std::function<void()> onAbsoluteKill)
{
    CoordinateSet& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    const bool isOverlay = item.HasItemAttribute(GridItemType::Overlay);

    GridCoordinate target = PickCell(context, mode);
    // An overlay item gets only the first search and gives up at once.
    for (int i = 0; i < retries && !target.HasValue() && !isOverlay; ++i)
    {
        context.PreventIdleState(0.5f);
        co_await context.WaitForTicks(retryTicks);
        target = PickCell(context, mode);
    }
    if (!target.HasValue())
    {
        if (onAbsoluteKill)
            onAbsoluteKill();
        co_return;
    }
    // Reserved before the first wait, or another flight could pick the same cell meanwhile.
    reserved.insert(target);
    onSpawn(target, ticks);

    bool isRedirected = false;
    for (int i = 0; i < ticks; ++i)
    {
        context.PreventIdleState(0);
        co_await context.WaitForTicks(1);
        if (CanLand(context.GetCellGrid(), mode, target))
            continue;
        // Without this the lost cell would stay reserved. When PickCell finds no other, the search
        // is repeated on the next tick, which relies on CanLand refusing a target without a value.
        reserved.erase(target);
        target = PickCell(context, mode);
        if (target.HasValue())
        {
            item.PlaceAt(target);
            isRedirected = true;
            reserved.insert(target);
        }
    }
    if (!target.HasValue())
    {
        if (onAbsoluteKill)
            onAbsoluteKill();
        co_return;
    }
    // However often the item turned, this is told once, with a shorter time: 30 ticks become 20.
    // Nothing here waits for them; the landing follows at once.
    if (isRedirected)
        onSpawn(target, static_cast<int>(static_cast<float>(ticks) / 1.5f));
    reserved.erase(target);
    if (auto* spawner = dynamic_cast<BottleSpawnerGridItem*>(&item))
    {
        co_await spawner->SpecialBottleSpawnLogic(target, context);
    }
    else
        InsertItemIntoGrid(context, item, target);
}

// The cells of a column that can take a falling item, the highest first.
std::vector<GridCoordinate> GetValidPositionInColumn(IInteractionContext& context, int column, int minimumY)
{
    const CellGrid& grid = context.GetCellGrid();
    const CoordinateSet& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    std::vector<GridCoordinate> cells;
    for (int y = grid.Height() - 1; y >= minimumY; --y)
    {
        // FindTargetInParentColumn also asks for columns beyond the edges, so Get has to give null
        // there.
        const GridCell* cell = grid.Get(column, y);
        if (cell && !cell->IsVoid() && !cell->Overlay &&
            (!cell->Item || cell->Item->Type == GridItemType::Piece) && !reserved.contains({column, y}))
            cells.emplace_back(column, y);
    }
    return cells;
}

GridCoordinate FindPositionInColumn(IInteractionContext& context, int column, const ColumnSearch& search)
{
    std::vector<GridCoordinate> cells = GetValidPositionInColumn(context, column, search.MinimumY);
    // A fall may start in an empty cell, which the list admits; only a cell for the random choice
    // has to pass this further test.
    if (!search.MoveToBottom)
        std::erase_if(cells, [&](GridCoordinate cell)
                      { return !CheckPositionForValidItem(context.GetCellGrid(), cell); });
    if (cells.empty())
        return GridCoordinate::Null;
    return search.MoveToBottom ? cells.front()
                               : cells[Core::PickIndex(context.GetRandom(), static_cast<int>(cells.size()))];
}

// The fallback for a column without a regular place: the lowest cell that is empty or has a piece,
// whatever overlay or reservation is on it, and without regard to MinimumY.
GridCoordinate FindUntouchableCell(const CellGrid& grid, int column)
{
    for (int y = 0; y < grid.Height(); ++y)
    {
        const GridCell* cell = grid.Get(column, y);
        if (cell && !cell->IsVoid() && (!cell->Item || cell->Item->Type == GridItemType::Piece))
            return {column, y};
    }
    return GridCoordinate::Null;
}

} // namespace

void NormalMoveToCellPosition(IInteractionContext& context, FreeSpaceFindingMode mode, int ticks,
                              GridItem& item, OnFlight onSpawn, std::function<void()> onAbsoluteKill)
{
    // The callbacks move into the coroutine, but the item is held by reference and must outlive
    // the flight.
    context.Start(ThrowAsync(context, mode, ticks, item, std::move(onSpawn), std::move(onAbsoluteKill)));
}

void LandFromPetBoard(IInteractionContext& context, GridItem& item, const ItemOperation& thrown,
                      PetFlight& onSpawn, std::function<void()> onAbsoluteKill)
{
    // Throws when the operation carries other data. The start cell and the thrower are copied
    // because the operation may be gone before the flight ends; the event is held by reference and
    // must last.
    const auto& data = std::get<GridItemSpawnFromPetData>(thrown.Data);
    NormalMoveToCellPosition(
        context, FreeSpaceFindingMode::StoneThrow, data.Tick, item,
        [&onSpawn, from = thrown.InteractingCoordinate, thrower = data.CreatorType](
            GridCoordinate to, int ticks) { onSpawn.Raise(from, to, ticks, thrower); },
        std::move(onAbsoluteKill));
}

Engine::Task<> SpawnAndMoveToCellPosition(IInteractionContext& context, SpawnFlight flight)
{
    const CellGrid& grid = context.GetCellGrid();
    CoordinateSet& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    const int start = context.GetTick();
    // The limit is tested between attempts, so a flight under way is still finished, though its
    // ticks count toward the limit.
    while (context.GetTick() - start < longestSearch)
    {
        GridCoordinate target = flight.ValidCoord();
        if (!CheckPositionForValidItem(grid, target))
        {
            co_await context.WaitForTicks(searchTicks);
            continue;
        }
        if (flight.Snap)
            reserved.insert(target);
        flight.OnSpawn(target, flight.Ticks);
        co_await context.WaitForTicks(flight.Ticks);
        if (flight.Snap)
            reserved.erase(target);
        // The cell was lost on the way: ask once more, tell a flight of a third of the ticks (30
        // become 10), and try to land there without waiting. If that fails too, a new attempt
        // begins.
        if (flight.Snap && !CheckPositionForValidItem(grid, target))
        {
            target = flight.ValidCoord();
            if (CheckPositionForValidItem(grid, target))
                flight.OnSpawn(target, flight.Ticks / 3);
        }
        if (CheckPositionForValidItem(grid, target) && co_await flight.Land(target))
            co_return;
    }
    Debug::LogError("Timeout for " + std::string(Engine::EnumName(flight.Spawner.Type)));
    if (flight.OnHit)
        flight.OnHit();
}

void InsertItemIntoGrid(IInteractionContext& context, GridItem& item, GridCoordinate target)
{
    CellGrid& grid = context.GetCellGrid();
    if (!grid.IsInsideGrid(target))
        return;
    item.PlaceAt(target);
    if (item.HasItemAttribute(GridItemType::Overlay))
        grid.Edit(target)->Overlay = &item;
    else
    {
        const GridItem* old = grid.GetItem(target);
        // Removal goes by the cell, so it has to come before the new item is stored. An item
        // already marked for removal is just replaced.
        if (old && old->State() != GridItemState::MarkedForRemoval)
            context.RemoveItemInstant(target);
        grid.Edit(target)->Item = &item;
    }
    context.PreventIdleState(0);
}

bool HoldsFreePiece(const CellGrid& grid, GridCoordinate target)
{
    // The order matters: the first test has to rule out cells without an item before Type is read.
    return CheckPositionForValidItem(grid, target) && grid.GetItem(target)->Type == GridItemType::Piece;
}

int GetStartParentColumn(const CellGrid& grid, float petColumn)
{
    // The columns are mirrored: on a board 9 wide, pet column 2 faces 8 - 2 = 6, and 2.5 gives
    // 5.5, cut to 5.
    return static_cast<int>(static_cast<float>(grid.Width() - 1) - petColumn);
}

GridCoordinate FindTargetInParentColumn(IInteractionContext& context, int column, const ColumnSearch& search)
{
    GridCoordinate found = FindPositionInColumn(context, column, search);
    if (!found.HasValue() && search.ForceAllUntouchable)
        found = FindUntouchableCell(context.GetCellGrid(), column);

    // From column 4 with a reach of 2 the order is 4, 3, 5, 2, 6, ending at the first distance
    // with a place.
    for (int distance = 1; distance <= search.Reach && !found.HasValue(); ++distance)
    {
        found = FindPositionInColumn(context, column - distance, search);
        if (found.HasValue() && !search.MoveToBottom)
            break;
        // Of two falls the shorter one.
        const GridCoordinate right = FindPositionInColumn(context, column + distance, search);
        // At equal height the right column wins: 5 on both sides gives the right one, 5 on the
        // left and 4 on the right keeps the left.
        if (right.HasValue() && (!found.HasValue() || right.Y >= found.Y))
            found = right;
    }
    return found;
}

} // namespace Vorsk::Switcher
