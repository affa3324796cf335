/*
 * Decides whether two neighbouring cells can trade items at this moment. Both cells have to be
 * free, which means that neither the cell nor its item is busy with something else. When the
 * second cell is empty, nothing may be on its way into it either, be it falling, sliding or coming
 * from a spawner.
 */
#include "switcher/board/SwapRules.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SpawnerGrid.h"

namespace Vorsk::Switcher
{

namespace
{

bool IsFree(const CellGrid& grid, GridCoordinate coordinate, const GridCell& cell)
{
    // An empty cell may be taken by another swap already.
    if (!cell.IsSwappable() || HasAny(cell.State, GridCellState::CellSpawnReserved | GridCellState::Swapping))
        return false;
    // Such an item may still lie at rest, but something else has already picked it.
    constexpr GridItemState claimed = GridItemState::TargetedByColorBomb | GridItemState::MarkedForActivation;
    const GridItem* item = cell.Item;
    return !item || (!item->IsActive() && !item->IsStatic() && !item->IsFalling() &&
                     !HasAny(item->State(), claimed) && !IsItemAboutToFall(grid, coordinate));
}

// What falls through a gap can't stop there, and needs every empty cell below.
bool IsBelowItemInGap(const CellGrid& grid, GridCoordinate coordinate)
{
    // Climbs over cells without an item to the first one that holds something, or off the board.
    // With a void that holds a falling item and two empty cells under it, the lower of the two
    // climbs twice and gets true.
    const GridCell* cell = grid.Get(coordinate);
    while (cell && !cell->Item)
    {
        coordinate = coordinate.Up();
        cell = grid.Get(coordinate);
    }
    return cell && cell->IsVoid() && cell->Item->IsFalling();
}

// Something is about to arrive in an empty cell, maybe from the rows above the board.
bool IsAboutToBeFilled(const CellGrid& grid, GridCoordinate coordinate, const SpawnerGrid* spawners)
{
    const auto getItem = [&grid](GridCoordinate from)
    {
        const GridCell* cell = grid.GetFullGrid(from);
        return cell ? cell->Item : nullptr;
    };
    const GridItem* above = getItem(coordinate.Up());
    const GridItem* aboveLeft = getItem(coordinate.UpLeft());
    const GridItem* aboveRight = getItem(coordinate.UpRight());
    // From straight above a falling item counts, from the diagonals only a sliding one.
    // CanMakeSwap has already checked that the cell exists.
    return grid.Get(coordinate)->IsStateSet(GridCellState::ToBeOccupied) || (above && above->IsFalling()) ||
           (aboveLeft && aboveLeft->IsSliding()) || (aboveRight && aboveRight->IsSliding()) ||
           IsBelowItemInGap(grid, coordinate) ||
           (spawners && spawners->GetSpawnerYPosition(coordinate.X) == coordinate.Y &&
            spawners->_spawnerItems.at(coordinate.X));
}

} // namespace

bool CanMakeSwap(const CellGrid& grid, GridCoordinate first, GridCoordinate second,
                 const SpawnerGrid* spawners)
{
    const GridCell* from = grid.Get(first);
    const GridCell* to = grid.Get(second);
    // The null tests must stay in front, as IsFree takes references. Without spawners the check
    // for a spawner in the second cell is left out.
    return from && to && from->Item && first.IsAdjacentTo(second) && IsFree(grid, first, *from) &&
           IsFree(grid, second, *to) && (to->Item || !IsAboutToBeFilled(grid, second, spawners));
}

} // namespace Vorsk::Switcher
