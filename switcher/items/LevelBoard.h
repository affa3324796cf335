#pragma once

#include "switcher/board/CellGrid.h"

namespace Vorsk::Switcher
{

struct CellGridData;
class IItemFactory;

// The board of a level file, ready to be turned, filled and played. An item that nobody can make is an error.
CellGrid BuildBoard(const CellGridData& data, IItemFactory& items);

} // namespace Vorsk::Switcher
