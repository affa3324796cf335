/*
 * Converts between the cell data of a level and the live board. BuildBoard has the factory make up
 * to three items for a cell, and joins curtains and blocks at the end. FromCellGrid writes back
 * type, colour and config, but not the health an item has left.
 */
#include "switcher/items/LevelBoard.h"

#include "switcher/board/ItemStore.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/BoardSetup.h"

#include <optional>

namespace Vorsk::Switcher
{

CellGrid BuildBoard(const CellGridData& data, IItemFactory& items)
{
    CellGrid grid(data.Width, data.Height, data.ExtraHeight);
    for (int index = 0; index < static_cast<int>(data.Cells.size()); ++index)
    {
        const GridCellData& cellData = data.Cells[index];
        GridCell& cell = *grid.Edit(GridCoordinate::GetCoord(index, data.Width));
        cell = GridCell(cellData.Type);
        // An absent item and one of type None both leave the cell's slot null.
        const auto make = [&](const std::optional<GridItemData>& item) -> GridItem*
        {
            if (!item || item->Type == GridItemType::None)
                return nullptr;
            GridItem& made = items.Create(item->Type, item->Color, item->Config);
            made.PlaceAt(GridCoordinate::GetCoord(index, data.Width));
            return &made;
        };
        cell.Item = make(cellData.Item);
        cell.Base = make(cellData.Base);
        cell.Overlay = make(cellData.Overlay);
    }
    // These work on the whole grid, so they come after the last cell is filled.
    CurtainIndexProcess(grid);
    LinkBlocks(grid);
    return grid;
}

CellGridData FromCellGrid(const CellGrid& grid)
{
    const auto write = [](const GridItem* item) {
        return item ? std::optional(GridItemData{item->Type, item->Color, item->Config}) : std::nullopt;
    };
    // FullHeight counts the extra rows too: 12 with a height of 9 gives 3.
    CellGridData data{grid.Width(), grid.Height(), grid.FullHeight() - grid.Height(), {}};
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        data.Cells.push_back({cell.Type, write(cell.Base), write(cell.Item), write(cell.Overlay)});
    }
    return data;
}

} // namespace Vorsk::Switcher
