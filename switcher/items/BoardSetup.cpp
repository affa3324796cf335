/*
 * Walks the cells in index order, one pass per function, and writes the results into the items
 * themselves. Curtains are looked up among the overlays, blocks and snakes among the items.
 * Numbering starts at 0 on each call and follows the order in which the walk meets a group or a
 * snake's end, so the same board gets the same numbers.
 */
#include "switcher/items/BoardSetup.h"

#include "core/Debug.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/MultiGridItem.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/SnakeGridItem.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Switcher
{

namespace
{

// Null where Get yields no cell and where the overlay is missing or of another kind. Callers that
// use the result unchecked must pass a cell they know to hold a curtain.
CurtainGridItem* GetCurtain(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    return cell ? dynamic_cast<CurtainGridItem*>(cell->Overlay) : nullptr;
}

void SetupCounter(const CellGrid& grid, const std::vector<GridCoordinate>& group)
{
    // minmax needs at least one element, so the group must not be empty.
    const auto [left, right] = std::ranges::minmax(group, {}, &GridCoordinate::X);
    const auto [bottom, top] = std::ranges::minmax(group, {}, &GridCoordinate::Y);
    // Integer division picks the lower of two middle cells: columns 2 to 5 give column 3.
    CurtainGridItem* counter = GetCurtain(grid, {(left.X + right.X) / 2, (bottom.Y + top.Y) / 2});
    // The middle of an L-shaped or hollow group may hold no curtain or one of another colour; such
    // a group gets no counter.
    if (!counter || counter->Color != GetCurtain(grid, group.front())->Color)
        return;
    counter->CounterItem = true;
    // This is the distance between the outermost cells, not their number: columns 2 to 5 give 3.
    counter->CurtainDimension = GridCoordinate(right.X - left.X, top.Y - bottom.Y).ToVector2();
    // Halves survive here, so columns 2 to 5 are centred on 3.5 although the counter sits in
    // column 3.
    counter->CenterPosition = GridCoordinate(left.X + right.X, bottom.Y + top.Y).ToVector2() * 0.5f;
}

} // namespace

void CurtainIndexProcess(CellGrid& grid)
{
    std::vector<bool> visited(grid.CellCount());
    int number = 0;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCoordinate cell = GridCoordinate::GetCoord(index, grid.Width());
        if (visited[index] || !GetCurtain(grid, cell))
            continue;
        const std::vector<GridCoordinate> group =
            FloodFill(grid, cell,
                      [color = GetCurtain(grid, cell)->Color](const GridCell& other) {
                          return other.Overlay && other.Overlay->Type == GridItemType::Curtain &&
                                 other.Overlay->Color == color;
                      });
        for (const GridCoordinate member : group)
        {
            // Marking the whole group keeps its later cells from starting it again under a new
            // number.
            visited[member.GetIndex(grid.Width())] = true;
            GetCurtain(grid, member)->Index = number;
        }
        SetupCounter(grid, group);
        ++number;
    }
}

void LinkBlocks(CellGrid& grid)
{
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCoordinate cell = GridCoordinate::GetCoord(index, grid.Width());
        const auto* item = dynamic_cast<const MultiGridItem*>(grid.GetItem(cell));
        if (!item || item->IsChild())
            continue;
        MultiGridItem* parent = FindBlockParent(grid, cell);
        if (!parent)
            continue;
        const std::vector<GridCoordinate> parts = FindBlockCells(grid, cell);
        // A block with the wrong number of parts is left entirely unlinked rather than joined in
        // part.
        if (parts.size() != MultiGridItem::Block.size())
        {
            Debug::LogError("Shape definition returned an invalid number of children.");
            continue;
        }
        // The unchecked cast relies on FindBlockCells naming only cells that hold a MultiGridItem.
        for (const GridCoordinate part : parts)
            parent->AddChild(static_cast<MultiGridItem&>(*grid.GetItem(part)), part);
    }
}

void PreSimulationAction(CellGrid& grid)
{
    int number = 0;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCoordinate cell = GridCoordinate::GetCoord(index, grid.Width());
        auto* snake = dynamic_cast<SnakeGridItem*>(grid.GetItem(cell));
        // The number moves on only at an end segment, so a snake uses up one number however long
        // it is.
        if (snake && snake->IsEnd())
            snake->SetupSnakeIndex(grid, number++, cell);
    }
}

} // namespace Vorsk::Switcher
