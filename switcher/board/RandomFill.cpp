/*
 * Gives every cell that needs a piece a random colour, cell by cell, redrawing while the colour
 * would complete a match with its neighbours. The whole fill is repeated until the board offers a
 * swap or holds a free power-up. The overload with voids does the work: it lists the empty cells
 * once, and each pass clears and refills just those. The other overload calls it without voids and
 * then takes the safe-space markers away.
 */
#include "switcher/board/RandomFill.h"

#include "core/Random.h"
#include "switcher/board/BoardEditing.h"
#include "switcher/board/PossibleMoves.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Vorsk::Switcher
{

namespace
{

// After the last pass the board stays as it is, even without a possible swap.
constexpr int maxPasses = 100;
// Ends the drawing in a cell where every colour would make a match.
constexpr int maxDrawsPerCell = 10'000;

// Cells that make a match together with the one in the middle.
constexpr std::array<std::array<GridCoordinate, 3>, 10> neighbourGroups{{{{{0, 1}, {0, -1}, {0, -1}}},
                                                                         {{{-1, 0}, {1, 0}, {1, 0}}},
                                                                         {{{-1, 0}, {-2, 0}, {-2, 0}}},
                                                                         {{{0, -1}, {0, -2}, {0, -2}}},
                                                                         {{{1, 0}, {2, 0}, {2, 0}}},
                                                                         {{{0, 1}, {0, 2}, {0, 2}}},
                                                                         {{{-1, 0}, {-1, -1}, {0, -1}}},
                                                                         {{{1, 0}, {1, -1}, {0, -1}}},
                                                                         {{{-1, 0}, {-1, 1}, {0, 1}}},
                                                                         {{{1, 0}, {1, 1}, {0, 1}}}}};

// Three kinds of group are tried: the cell in the middle of a line of three, at one end of it, or
// in the corner of a 2 by 2 square. A line needs just two neighbours, so its second offset is
// repeated to fill the third place, which doesn't change the result.
bool CreatesMatchAt(const CellGrid& grid, GridCoordinate coordinate, GridColor color)
{
    return std::ranges::any_of(neighbourGroups,
                               [&](const auto& group)
                               {
                                   return std::ranges::all_of(
                                       group,
                                       [&](GridCoordinate offset)
                                       {
                                           const GridCell* cell = grid.Get(coordinate + offset);
                                           return cell && cell->GetPieceColor() == color;
                                       });
                               });
}

GridColor DrawColor(const CellGrid& grid, GridCoordinate coordinate, int colorCount,
                    Core::RandomSource& random)
{
    for (int draw = 1;; ++draw)
    {
        const auto color = static_cast<GridColor>(Core::PickIndex(random, colorCount));
        // The limit is tested first, so the last draw is taken whether it matches or not.
        if (draw == maxDrawsPerCell || !CreatesMatchAt(grid, coordinate, color))
            return color;
    }
}

void ClearSafeSpaces(CellGrid& grid)
{
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        if (cell.Item && cell.Item->Type == GridItemType::SafeSpace)
            grid.Edit(cell).Item = nullptr;
    }
}

} // namespace

void RandomizeGrid(CellGrid& grid, int colorCount, Core::RandomSource& random, IItemFactory& items)
{
    RandomizeGrid(grid, {}, colorCount, random, items);
    // Only after the fill: until then a marker counts as an item and keeps its cell off the list
    // of empty ones.
    ClearSafeSpaces(grid);
}

void RandomizeGrid(CellGrid& grid, const std::vector<GridCoordinate>& voids, int colorCount,
                   Core::RandomSource& random, IItemFactory& items)
{
    // The voids come before the scan, which would otherwise list their cells as empty.
    for (const GridCoordinate coordinate : voids)
        SetVoid(grid, coordinate);
    std::vector<GridCoordinate> empty;
    bool hasFreePowerUp = false;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        if (!cell.IsVoid() && !cell.Item)
            empty.push_back(GridCoordinate::GetCoord(index, grid.Width()));
        hasFreePowerUp |= cell.Item && cell.Item->IsPowerUp() && !cell.Overlay;
    }

    for (int pass = 1; pass <= maxPasses; ++pass)
    {
        // All listed cells are emptied before the first draw, so that pieces of the previous pass
        // don't rule out colours in this one.
        for (const GridCoordinate coordinate : empty)
            grid.Edit(coordinate)->Item = nullptr;
        for (const GridCoordinate coordinate : empty)
        {
            const GridColor color = DrawColor(grid, coordinate, colorCount, random);
            SetNewPieceItem(grid, coordinate, color, items);
        }
        if (hasFreePowerUp || !FindPossibleSwaps(grid).empty())
            break;
    }
}

} // namespace Vorsk::Switcher
