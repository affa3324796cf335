#include "switcher/board/PossibleMoves.h"

#include "switcher/board/ColorSnapshot.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/SwapRules.h"

#include <algorithm>
#include <optional>

namespace Vorsk::Switcher
{

namespace
{

// The other cells of the matches that a swap makes at one of its ends.
MatchesFrom FindOthers(const ColorSnapshot& colors, GridCoordinate coordinate)
{
    MatchesFrom matches = DefaultMatcher::HasMatchesFrom(colors, coordinate);
    const auto self = std::ranges::find(matches.Coordinates, coordinate);
    if (self != matches.Coordinates.end())
        matches.Coordinates.erase(self);
    return matches;
}

std::optional<MatchFound> FirePowerUp(const CellGrid& grid, GridCoordinate from, GridCoordinate to)
{
    const GridItem* powerUp = grid.GetItem(from);
    if (!powerUp || !powerUp->IsPowerUp())
        return std::nullopt;
    const GridItem* other = grid.GetItem(to);
    if (powerUp->Type == GridItemType::Colorbomb && other && other->IsBlocker())
        return std::nullopt;
    MatchFound move{from, to, GridItemType::None, {}, MatchingType::Booster, GridColor::None};
    if (other && other->IsPowerUp())
        move.coordinatesInvolved.push_back(to);
    return move;
}

// The better of the two matches that a swap has made.
MatchFound ChooseMatch(const CellGrid& grid, const ColorSnapshot& swapped, GridCoordinate cell,
                       GridCoordinate neighbour)
{
    const auto matchMove = [&](GridCoordinate from, GridCoordinate to, MatchesFrom match)
    {
        const GridItem* moving = grid.GetItem(from);
        return MatchFound{from,
                          to,
                          match.PiecesMatched,
                          std::move(match.Coordinates),
                          MatchingType::Pieces,
                          moving ? moving->Color : GridColor::None};
    };
    MatchesFrom atCell = FindOthers(swapped, cell);
    MatchesFrom atNeighbour = FindOthers(swapped, neighbour);
    const bool hasBoth = !atCell.Coordinates.empty() && !atNeighbour.Coordinates.empty();
    if (!atNeighbour.Coordinates.empty() && (!hasBoth || atCell.PiecesMatched <= atNeighbour.PiecesMatched))
        return matchMove(cell, neighbour, std::move(atNeighbour));
    return matchMove(neighbour, cell, std::move(atCell));
}

std::optional<MatchFound> TrySwap(const CellGrid& grid, ColorSnapshot& colors, GridCoordinate cell,
                                  GridCoordinate neighbour)
{
    std::optional<MatchFound> match;
    colors.Swap(cell, neighbour);
    if (colors.IsInMatch(cell) || colors.IsInMatch(neighbour))
        match = ChooseMatch(grid, colors, cell, neighbour);
    colors.Swap(cell, neighbour);
    if (match || (colors.At(cell) != GridColor::None && colors.At(neighbour) != GridColor::None))
        return match; // two pieces set nothing else off
    match = FirePowerUp(grid, cell, neighbour);
    return match ? match : FirePowerUp(grid, neighbour, cell);
}

} // namespace

std::vector<MatchFound> FindPossibleSwaps(const CellGrid& grid)
{
    ColorSnapshot colors(grid);
    std::vector<MatchFound> moves;
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCoordinate cell(x, y);
            for (const GridCoordinate neighbour : {cell.Down(), cell.Up(), cell.Left(), cell.Right()})
            {
                // An item below or to the left has been tried with this one.
                const bool isTried =
                    (neighbour == cell.Down() || neighbour == cell.Left()) && grid.GetItem(neighbour);
                if (isTried || !grid.IsInsideGrid(neighbour))
                    continue;
                std::optional<MatchFound> move = TrySwap(grid, colors, cell, neighbour);
                if (move && CanMakeSwap(grid, cell, neighbour))
                    moves.push_back(std::move(*move));
            }
        }
    return moves;
}

std::vector<MatchFound> FindPossibleTaps(const CellGrid& grid)
{
    std::vector<MatchFound> taps;
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCell& cell = *grid.Get(x, y);
            if (cell.Item && cell.Item->IsPowerUp() && !cell.Overlay)
                taps.push_back({{x, y}, {x, y}, cell.Item->Type, {}, MatchingType::Booster, GridColor::None});
        }
    return taps;
}

} // namespace Vorsk::Switcher
