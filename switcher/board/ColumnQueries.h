#pragma once

#include "switcher/board/GridCoordinate.h"

// Questions about one column of a board: where an item may enter it, and what is free below a cell.
namespace Vorsk::Switcher
{

class CellGrid;

// --- Rows, the lowest that fits, or -1. The column is one of the board's.

int FindFirstEmptyRowIndexAboveGridHeight(const CellGrid& grid, int column);
// Outside the playing field, within the visible rows.
int FindFirstVoidRowIndexInColumn(const CellGrid& grid, int column);
// Above the column's topmost playable cell.
int FindFirstEmptyRowIndex(const CellGrid& grid, int column);

// --- Below a cell. What falls leaves its cell free.

// Whether the next playable cell is free.
bool HasEmptyCellOrFallingItemsBelow(const CellGrid& grid, GridCoordinate coordinate);
// How many are, down to the first item that rests.
int CountEmptyCellsOrFallingItemsBelow(const CellGrid& grid, GridCoordinate coordinate);
// Whether there is a gap with playable cells under it.
bool HasValidVoidCellBelow(const CellGrid& grid, GridCoordinate coordinate);
// Whether the cells under a gap have room for more than falls already.
bool CanFallThroughVoid(const CellGrid& grid, GridCoordinate coordinate);

} // namespace Vorsk::Switcher
