#pragma once

#include "switcher/board/CellGrid.h"

namespace Vorsk::Switcher
{

struct CellGridData;
class IItemFactory;

// The board of a level file with its curtains and blocks joined. An item that nobody can make is an error.
CellGrid BuildBoard(const CellGridData& data, IItemFactory& items);

// The way back. The rows above the board are not written.
CellGridData FromCellGrid(const CellGrid& grid);

} // namespace Vorsk::Switcher
