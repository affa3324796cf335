/*
 * Builds a grid with items from a text picture, for tests that need no running level. PlainBoard
 * reads each symbol into cell data, makes the items through PlainFactory and hangs them into the
 * cells. The store in the factory keeps the items; the cells merely point to them.
 */
#pragma once

#include "switcher/BoardPicture.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/ItemStore.h"

#include <optional>
#include <string_view>

namespace Vorsk::Switcher::Testing
{

// Items without reactions.
class PlainFactory final : public IItemFactory
{
public:
    GridItem& Create(GridItemType type, GridColor color, GridItemConfig config) override
    {
        return _store.Make<GridItem>(type, config, color);
    }

private:
    ItemStore _store;
};

struct PlainBoard
{
    explicit PlainBoard(std::string_view picture)
        : Grid(static_cast<int>(ReadRows(picture)[0].size()), static_cast<int>(ReadRows(picture).size()), 1)
    {
        // Row 0 is the bottom of the picture. It gives the width, so no other row may be shorter.
        const auto rows = ReadRows(picture);
        for (int y = 0; y < Grid.Height(); ++y)
            for (int x = 0; x < Grid.Width(); ++x)
            {
                const GridCellData data = ReadCell(rows[y][x]);
                GridCell& cell = *Grid.Edit({x, y}) = GridCell(data.Type);
                cell.Item = Make(data.Item, {x, y});
                cell.Base = Make(data.Base, {x, y});
                cell.Overlay = Make(data.Overlay, {x, y});
            }
        UpdateFloorCells(Grid);
    }

    GridItem* Make(const std::optional<GridItemData>& data, GridCoordinate place)
    {
        if (!data)
            return nullptr;
        GridItem& item = Items.Create(data->Type, data->Color, data->Config);
        // Sets the position but puts the item in no cell; the caller does that.
        item.PlaceAt(place);
        return &item;
    }

    // Declared before Grid, so that the items outlive the cells that point to them.
    PlainFactory Items;
    CellGrid Grid;
};

} // namespace Vorsk::Switcher::Testing
