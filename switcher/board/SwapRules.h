#pragma once

#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Switcher
{

class CellGrid;
class SpawnerGrid;

// Whether two neighbouring cells may trade their items now. The first cell holds an item, the second may be
// empty.
bool CanMakeSwap(const CellGrid& grid, GridCoordinate first, GridCoordinate second,
                 const SpawnerGrid* spawners = nullptr);

} // namespace Vorsk::Switcher
