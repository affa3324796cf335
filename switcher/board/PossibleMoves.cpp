/*
 * Lists the moves open to the player: swaps that match pieces, swaps that fire a power-up, and
 * taps. The search for swaps visits each pair of neighbours once, drops those that can do nothing,
 * asks the swap rules about the rest, and then tries a match before a power-up. Matches are tested
 * by swapping in a separate set of colors, so the grid itself never changes.
 */
#include "switcher/board/PossibleMoves.h"

#include "switcher/board/BoardColors.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/SwapRules.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// The other cells of the matches that a swap makes at one of its ends.
MatchesFrom FindOthers(const BoardColors& colors, GridCoordinate coordinate)
{
    MatchesFrom matches = DefaultMatcher::HasMatchesFrom(colors, coordinate);
    // AddMatch takes an empty list to mean that nothing matches at this end, so the cell itself
    // must not be left as the only entry.
    const auto self = std::ranges::find(matches.Coordinates, coordinate);
    if (self != matches.Coordinates.end())
        matches.Coordinates.erase(self);
    return matches;
}

bool AddPowerUp(const CellGrid& grid, GridCoordinate from, GridCoordinate to, std::vector<MatchFound>& moves)
{
    // Only the item at the first cell counts as the one that fires. False lets the caller try the
    // pair the other way round.
    const GridItem* powerUp = grid.GetItem(from);
    if (!powerUp || !powerUp->IsPowerUp())
        return false;
    const GridItem* other = grid.GetItem(to);
    // Swapping a Colorbomb with a blocker is not offered as a move.
    if (powerUp->Type == GridItemType::Colorbomb && other && other->IsBlocker())
        return false;
    MatchFound move{from, to, GridItemType::None, {}, MatchingType::Booster, GridColor::None};
    if (other && other->IsPowerUp())
        move.coordinatesInvolved.push_back(to);
    moves.push_back(std::move(move));
    return true;
}

// The better of the two matches that a swap makes.
bool AddMatch(const CellGrid& grid, BoardColors& colors, GridCoordinate cell, GridCoordinate neighbour,
              std::vector<MatchFound>& moves)
{
    colors.Swap(cell, neighbour);
    MatchesFrom atCell = FindOthers(colors, cell);
    MatchesFrom atNeighbour = FindOthers(colors, neighbour);
    // The same colors serve every later pair, so the trial swap has to be undone.
    colors.Swap(cell, neighbour);
    const bool isAtCell = !atCell.Coordinates.empty();
    const bool isAtNeighbour = !atNeighbour.Coordinates.empty();
    const auto add = [&](GridCoordinate from, GridCoordinate to, MatchesFrom& match)
    {
        // The grid was not swapped, so the item that would move still lies at its starting cell.
        const GridItem* moving = grid.GetItem(from);
        moves.push_back({from, to, match.PiecesMatched, std::move(match.Coordinates), MatchingType::Pieces,
                         moving ? moving->Color : GridColor::None});
    };
    // If both ends match, the higher PiecesMatched wins and a tie goes to the neighbour's end. The
    // move is stored in the direction that carries an item into the chosen match.
    if (isAtNeighbour && (!isAtCell || atCell.PiecesMatched <= atNeighbour.PiecesMatched))
        add(cell, neighbour, atNeighbour);
    else if (isAtCell)
        add(neighbour, cell, atCell);
    return isAtCell || isAtNeighbour;
}

} // namespace

std::vector<MatchFound> FindPossibleSwaps(const CellGrid& grid)
{
    BoardColors colors = grid.GetColors();
    const BoardColors::MatchingSwaps matching(colors);
    std::vector<MatchFound> moves;
    moves.reserve(20); // few boards have more
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCoordinate cell(x, y);
            const GridItem* item = grid.GetItem(cell);
            if (!item)
                continue;
            for (const GridCoordinate neighbour : {cell.Down(), cell.Up(), cell.Left(), cell.Right()})
            {
                // An item below or to the left has been tried with this one.
                const GridItem* other = grid.GetItem(neighbour);
                // Items at (3, 2) and (4, 2) are paired from (3, 2) and skipped from (4, 2). A
                // neighbour without an item never starts a pair of its own, so it has to be tried
                // from here on whichever side it lies.
                const bool isTried = other && (neighbour.X < x || neighbour.Y < y);
                if (isTried || !grid.IsInsideGrid(neighbour))
                    continue;
                const bool mayMatch = matching.Contains(cell, neighbour);
                const bool mayFire = item->IsPowerUp() || (other && other->IsPowerUp());
                if ((!mayMatch && !mayFire) || !CanMakeSwap(grid, cell, neighbour))
                    continue;
                // A pair that makes a match is listed as that alone, even if one of its items is a
                // power-up.
                if (mayMatch && AddMatch(grid, colors, cell, neighbour, moves))
                    continue;
                // If both items are power-ups, the first success ends the attempt, so the pair
                // still yields one move.
                if (!AddPowerUp(grid, cell, neighbour, moves))
                    AddPowerUp(grid, neighbour, cell, moves);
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
            const GridCoordinate cell(x, y);
            // A tap has the same cell at both ends and carries the type of the tapped item,
            // whereas a swap that fires a power-up carries None. The item is used without a null
            // check, which relies on CanFire being true only where there is one.
            if (CanFire(grid, cell))
                taps.push_back(
                    {cell, cell, grid.GetItem(cell)->Type, {}, MatchingType::Booster, GridColor::None});
        }
    return taps;
}

} // namespace Vorsk::Switcher
