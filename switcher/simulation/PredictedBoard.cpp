/*
 * Works out a settled board on a copy of colours, without moving any real item, and picks spawn
 * colours against it. The constructor copies the grid, lets the colours fall and then lays the
 * spawners' waiting pieces into the gaps. ChooseColorFor reads the result and does not store its
 * choice, so a second call for the same column looks at the same cell.
 */
#include "switcher/simulation/PredictedBoard.h"

#include "core/Random.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SpawnerGrid.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

PredictedBoard::PredictedBoard(const CellGrid& grid, SpawnerGrid& spawners)
    : _width(grid.Width())
    , _height(grid.Height())
    , _cells(static_cast<std::size_t>(grid.CellCount()))
{
    const auto predict = [](const GridCell& cell)
    {
        const auto color = cell.GetPieceColor();
        // A cell without a piece colour is blocked if it holds some other item or cannot be
        // targeted. Only the rest counts as free.
        return color ? Cell{*color, false} : Cell{GridColor::None, cell.Item || cell.NotTargetable()};
    };
    std::transform(grid.Get(0, 0), grid.Get(0, 0) + grid.CellCount(), _cells.begin(), predict);
    LetFall();
    for (int column = 0; column < _width; ++column)
        if (SpawnerItem* spawner = spawners.GetAtIndex(column))
            DropPrePlaced(column, *spawner);
}

// Row 0 is the bottom. Colours pass over blocked cells: with red, free, blocked, blue from below,
// blue lands in row 1 and leaves row 3 free.
void PredictedBoard::LetFall()
{
    for (int x = 0; x < _width; ++x)
        for (int y = 0; y < _height; ++y)
        {
            if (!At(x, y).IsFree())
                continue;
            for (int above = y + 1; above < _height; ++above)
                if (!At(x, above).IsBlocked && At(x, above).Color != GridColor::None)
                {
                    std::swap(At(x, y).Color, At(x, above).Color);
                    break;
                }
        }
}

// Entry k is laid onto row k and lands only where that row is still empty.
void PredictedBoard::DropPrePlaced(int column, SpawnerItem& spawner)
{
    auto& queue = spawner.PrePlacedItems;
    // Only empty entries at the front are dropped. Those further back stay and keep their row.
    while (!queue.empty() && queue.front().type == GridItemType::None)
        queue.pop_front();
    const int rows = std::min(_height, static_cast<int>(queue.size()));
    for (int row = 0; row < rows; ++row)
        if (At(column, row).IsFree() && HasItemAttribute(queue[row].type, GridItemType::Piece))
            At(column, row).Color = queue[row].color;
}

// Cells off the board count as no match, so CompletesLine may look past the edges.
bool PredictedBoard::HasColor(GridCoordinate coordinate, GridColor color) const
{
    return coordinate.X >= 0 && coordinate.X < _width && coordinate.Y >= 0 && coordinate.Y < _height &&
           At(coordinate.X, coordinate.Y).Color == color;
}

bool PredictedBoard::CompletesLine(GridCoordinate c, GridColor color) const
{
    // The cell can be at either end of a line of three or in its middle, which gives three pairs
    // for each direction.
    const std::pair<GridCoordinate, GridCoordinate> pairs[] = {
        {c.Up(), c.Up().Up()},          {c.Down(), c.Down().Down()}, {c.Left(), c.Left().Left()},
        {c.Right(), c.Right().Right()}, {c.Up(), c.Down()},          {c.Left(), c.Right()}};
    return std::ranges::any_of(pairs, [&](const auto& pair)
                               { return HasColor(pair.first, color) && HasColor(pair.second, color); });
}

std::optional<GridColor> PredictedBoard::ChooseColorFor(int column, const SpawnerItem& spawner,
                                                        Core::RandomSource& random) const
{
    for (int row = 0; row < _height; ++row)
    {
        if (!At(column, row).IsFree())
            continue;
        std::vector<GridColor> colors = spawner.GetActiveColors();
        std::erase_if(colors, [&](GridColor color) { return CompletesLine({column, row}, color); });
        // Red is the way out when each active colour would complete a line, or when none is
        // active.
        return colors.empty() ? GridColor::Red : colors[Core::PickIndex(random, colors.size())];
    }
    return std::nullopt;
}

} // namespace Vorsk::Switcher
