#pragma once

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

} // namespace Vorsk::Switcher
