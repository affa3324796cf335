/*
 * Puts items and cells straight into a board: the factory creates an item, the item is told its
 * coordinate, and it is then stored in the item or base layer of the cell that Edit hands out,
 * which also marks the column as changed.
 */
#include "switcher/board/BoardEditing.h"

#include "switcher/board/ItemStore.h"

namespace Vorsk::Switcher
{

namespace
{

GridItem* MakeItem(GridCoordinate coordinate, GridItemType type, GridColor color, GridItemConfig config,
                   IItemFactory& items)
{
    GridItem& item = items.Create(type, color, config);
    item.PlaceAt(coordinate);
    return &item;
}

} // namespace

GridItem& SetNewPieceItem(CellGrid& grid, GridCoordinate coordinate, GridColor color, IItemFactory& items)
{
    return SetNewGridItem(grid, coordinate, GridItemType::Piece, color, GridItemConfig::Default, items);
}

GridItem& SetNewGridItem(CellGrid& grid, GridCoordinate coordinate, GridItemType type, GridColor color,
                         GridItemConfig config, IItemFactory& items)
{
    // Edit answers null outside all rows, so the coordinate must lie on the board.
    return *(grid.Edit(coordinate)->Item = MakeItem(coordinate, type, color, config, items));
}

GridItem& SetBaseGridItem(CellGrid& grid, GridCoordinate coordinate, GridItemType type, GridColor color,
                          GridItemConfig config, IItemFactory& items)
{
    return *(grid.Edit(coordinate)->Base = MakeItem(coordinate, type, color, config, items));
}

void SetVoid(CellGrid& grid, GridCoordinate coordinate)
{
    *grid.Edit(coordinate) = GridCell(GridCellType::Void);
}

void Fill(CellGrid& grid, const std::function<GridCell()>& createCell)
{
    // CellCount leaves out the rows above the visible board, so those keep their cells.
    for (int index = 0; index < grid.CellCount(); ++index)
        *grid.Edit(GridCoordinate::GetCoord(index, grid.Width())) = createCell();
}

} // namespace Vorsk::Switcher
