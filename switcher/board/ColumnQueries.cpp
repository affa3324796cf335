#include "switcher/board/ColumnQueries.h"

#include "switcher/board/CellGrid.h"

namespace Vorsk::Switcher
{

namespace
{

// The lowest row from `from` up to `to` whose cell fits, or -1.
template <class Condition>
int FindRow(const CellGrid& grid, int column, int from, int to, Condition&& fits)
{
    for (int row = from; row < to; ++row)
        if (fits(*grid.GetFullGrid(column, row)))
            return row;
    return -1;
}

bool HasNoItem(const GridCell& cell)
{
    return !cell.Item;
}

bool IsFree(const GridCell& cell)
{
    return !cell.Item || cell.Item->IsFalling();
}

} // namespace

int FindFirstEmptyRowIndexAboveGridHeight(const CellGrid& grid, int column)
{
    return FindRow(grid, column, grid.Height(), grid.FullHeight(), HasNoItem);
}

int FindFirstVoidRowIndexInColumn(const CellGrid& grid, int column)
{
    return FindRow(grid, column, 0, grid.Height(),
                   [](const GridCell& cell) { return cell.IsVoid() && !cell.Item; });
}

int FindFirstEmptyRowIndex(const CellGrid& grid, int column)
{
    int top = grid.Height() - 1;
    while (top >= 0 && grid.Get(column, top)->IsVoid())
        --top;
    return FindRow(grid, column, top < 0 ? grid.Height() : top + 1, grid.FullHeight(), HasNoItem);
}

bool HasEmptyCellOrFallingItemsBelow(const CellGrid& grid, GridCoordinate coordinate)
{
    return CountEmptyCellsOrFallingItemsBelow(grid, coordinate) > 0;
}

int CountEmptyCellsOrFallingItemsBelow(const CellGrid& grid, GridCoordinate coordinate)
{
    int count = 0;
    for (int row = coordinate.Y - 1; row >= 0; --row)
    {
        const GridCell* cell = grid.GetFullGrid(coordinate.X, row);
        if (!cell || cell->IsVoid())
            continue;
        if (!IsFree(*cell))
            break;
        ++count;
    }
    return count;
}

bool HasValidVoidCellBelow(const CellGrid& grid, GridCoordinate coordinate)
{
    bool hasGap = false;
    for (int row = coordinate.Y - 1; row >= 0; --row)
    {
        const GridCell* cell = grid.Get(coordinate.X, row);
        if (cell && !cell->IsVoid() && hasGap)
            return true;
        hasGap |= cell && cell->IsVoid();
    }
    return false;
}

bool CanFallThroughVoid(const CellGrid& grid, GridCoordinate coordinate)
{
    bool hasGap = false;
    int falling = 0;
    int room = 0;
    for (int row = coordinate.Y - 1; row >= 0; --row)
    {
        const GridCell* cell = grid.GetFullGrid(coordinate.X, row);
        falling += cell && cell->Item && cell->Item->IsFalling();
        if (!cell || cell->IsVoid())
            hasGap = true;
        else if (hasGap && cell->Item)
            break;
        else
            room += hasGap;
    }
    return falling < room;
}

} // namespace Vorsk::Switcher
