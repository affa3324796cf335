#pragma once

#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;
class IItemFactory;

// Fills the cells that a level leaves empty with random pieces: no match on the board and, where it can be, a
// move. Cells with a safe-space marker start empty. The draws made here fix every later one of the level.
void RandomizeGrid(CellGrid& grid, int colorCount, Core::RandomSource& random, IItemFactory& items);
// The same on a board without some of its cells, where the markers stay.
void RandomizeGrid(CellGrid& grid, const std::vector<GridCoordinate>& voids, int colorCount,
                   Core::RandomSource& random, IItemFactory& items);

} // namespace Vorsk::Switcher
