#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/board/GridItemType.h"

#include <functional>

// How boards are put together by hand: by level tools, and while a level is made. The coordinates lie on the
// visible board.
namespace Vorsk::Switcher
{

class IItemFactory;

GridItem& SetNewPieceItem(CellGrid& grid, GridCoordinate coordinate, GridColor color, IItemFactory& items);
GridItem& SetNewGridItem(CellGrid& grid, GridCoordinate coordinate, GridItemType type, GridColor color,
                         GridItemConfig config, IItemFactory& items);
// Under the cell's item.
GridItem& SetBaseGridItem(CellGrid& grid, GridCoordinate coordinate, GridItemType type, GridColor color,
                          GridItemConfig config, IItemFactory& items);

// Takes the cell out of the board, with all that is in it.
void SetVoid(CellGrid& grid, GridCoordinate coordinate);

// Makes every visible cell anew, row by row from the bottom.
void Fill(CellGrid& grid, const std::function<GridCell()>& createCell);

} // namespace Vorsk::Switcher
