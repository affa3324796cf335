/*
 * Holds the cells of the pet board and converts between them and the level data. Building goes
 * through the written cells, has the factory make each item, puts it into its cell and joins the
 * parts of large items at the end. Writing goes the other way and saves the parts of a large item
 * one by one, as the next build joins them again. The cells hold plain pointers, so the factory
 * that owns the items has to outlive the grid.
 */
#include "switcher/petboard/PetGrid.h"

#include "engine/base/Errors.h"
#include "switcher/board/LevelData.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PetShape.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace Vorsk::Switcher
{

PetGrid::PetGrid(int width, int height)
    : _width(width)
    , _height(height)
{
    // Each side is checked by itself before the cells are made, as the product alone would let two
    // negative sides through.
    if (width < 1)
        throw Engine::ArgumentError("Width must be greater than 0.", "petWidth");
    if (height < 1)
        throw Engine::ArgumentError("Height must be greater than 0.", "petHeight");
    if (width > MaxWidth)
        throw Engine::ArgumentError("Max width is 9", "petWidth");
    if (height > MaxHeight)
        throw Engine::ArgumentError("Max height is 4", "petHeight");
    _cells.resize(width * height);
}

void PetGrid::InverseForEoC()
{
    // Parents are turned after the loop, when the items in the cells have been given their new
    // places.
    std::vector<MultiZandorItem*> parents;
    for (int y = 0; y < _height; ++y)
    {
        // Whole cells trade places, so the stack inside a cell keeps its order. In a row of 5,
        // column 0 trades with column 4, and column 2 stays.
        std::reverse(_cells.begin() + y * _width, _cells.begin() + (y + 1) * _width);
        for (int x = 0; x < _width; ++x)
        {
            const PetCell& cell = *Get(x, y);
            for (ZandorItem* item : cell.PathItems)
            {
                // An item keeps a position of its own, which the swap of the cells does not touch.
                if (item)
                    item->PlaceAt({x, y});
                if (auto* multi = dynamic_cast<MultiZandorItem*>(item); multi && !multi->IsChild())
                    parents.push_back(multi);
            }
            for (ZandorItem* item : {cell.Above, cell.Below})
                if (item)
                    item->PlaceAt({x, y});
        }
    }
    for (MultiZandorItem* parent : parents)
        parent->InverseParent();
}

PetGrid BuildPetGrid(const PetGridData& data, PetItemFactory& items)
{
    PetGrid grid(data.Width, data.Height);
    // Fewer cells than places are allowed, and the rest of the board stays empty. With more, the
    // lookup below would give null for a cell beyond the last row.
    if (static_cast<int>(data.Cells.size()) > data.Width * data.Height)
        throw Engine::ArgumentError("PetGrid.Cells: there are more than places on the board",
                                    "PetGrid.Cells");
    for (int index = 0; index < static_cast<int>(data.Cells.size()); ++index)
    {
        const GridCoordinate place = GridCoordinate::GetCoord(index, data.Width);
        PetCell& made = *grid.Get(place);
        // Counted over the path, the place below and the place above together, and anew for each
        // cell.
        int traps = 0;
        const auto add = [&](const std::optional<PetItemData>& written, auto addItem)
        {
            // An entry of type None counts as an empty place, so the factory, which would throw
            // for it, is not asked.
            if (!written || written->Type == PetItemType::None)
                return;
            ZandorItem& item = items.Create(written->Type, written->Color, written->Config);
            item.PlaceAt(place);
            (made.*addItem)(item);
            // One of them would stay on the path, where it neither lies open nor bars the way.
            if (item.HasItemAttribute(PetItemType::Hazard) && ++traps > 1)
                throw Engine::ArgumentError("PetGrid.Cells: " + place.ToString() + " has two traps",
                                            "PetGrid.Cells");
        };
        const PetCellData& cell = data.Cells[index];
        // The first slot decides: if it is missing, the whole stack is passed over, even if a
        // later slot is filled. FromPetGrid keeps the same rule when it writes.
        if (cell.PathItems && !cell.PathItems->empty() && cell.PathItems->front())
            for (const auto& item : *cell.PathItems)
                add(item, &PetCell::AddPathItem);
        add(cell.Below, &PetCell::AddItem);
        add(cell.Above, &PetCell::AddItem);
    }
    // Parts are found by looking into neighbouring cells, so this has to wait until the last cell
    // is filled.
    LinkMultiCellItems(grid);
    return grid;
}

PetGridData FromPetGrid(const PetGrid& grid)
{
    const auto write = [](const ZandorItem* item) {
        return item ? std::optional(PetItemData{item->Type, item->Color, item->Config}) : std::nullopt;
    };
    PetGridData data{grid.Width(), grid.Height(), {}, {}};
    // Rows are the outer loop because a cell's place in the list is its address: on a board 5
    // wide, cell (2, 1) has index 2 + 5 * 1 = 7.
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const PetCell& cell = *grid.Get(x, y);
            PetCellData& written = data.Cells.emplace_back();
            written.Below = write(cell.Below);
            written.Above = write(cell.Above);
            // Empty slots behind the first are written as empty entries, so the others keep their
            // slot numbers.
            if (cell.PathItems[0])
                std::ranges::transform(cell.PathItems, std::back_inserter(written.PathItems.emplace()),
                                       write);
        }
    return data;
}

} // namespace Vorsk::Switcher
