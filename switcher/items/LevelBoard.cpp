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
        GridCell& cell = grid.GetAtIndex(index);
        cell = GridCell(cellData.Type);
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
    CurtainIndexProcess(grid);
    LinkBlocks(grid);
    PreSimulationAction(grid);
    return grid;
}

} // namespace Vorsk::Switcher
