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
    if (cell.IsVoid() || cell.Overlay || cell.IsStateSet(GridCellState::CellSpawnReserved))
        return false;
    const GridItem* item = cell.Item;
    return !item ||
           (!item->IsActive() && !item->IsStatic() && !item->IsFalling() &&
            !item->IsStateSet(GridItemState::TargetedByColorBomb) && !IsItemAboutToFall(grid, coordinate));
}

// Something is about to arrive in an empty cell.
bool IsAboutToBeFilled(const CellGrid& grid, GridCoordinate coordinate, const SpawnerGrid* spawners)
{
    const GridItem* above = grid.GetItem(coordinate.Up());
    const GridItem* aboveLeft = grid.GetItem(coordinate.UpLeft());
    const GridItem* aboveRight = grid.GetItem(coordinate.UpRight());
    return (above && above->IsFalling()) || (aboveLeft && aboveLeft->IsSliding()) ||
           (aboveRight && aboveRight->IsSliding()) ||
           (spawners && spawners->GetSpawnerYPosition(coordinate.X) == coordinate.Y);
}

} // namespace

bool CanMakeSwap(const CellGrid& grid, GridCoordinate first, GridCoordinate second,
                 const SpawnerGrid* spawners)
{
    const GridCell* from = grid.Get(first);
    const GridCell* to = grid.Get(second);
    return from && to && from->Item && first.IsAdjacentTo(second) && IsFree(grid, first, *from) &&
           IsFree(grid, second, *to) && (to->Item || !IsAboutToBeFilled(grid, second, spawners));
}

} // namespace Vorsk::Switcher
