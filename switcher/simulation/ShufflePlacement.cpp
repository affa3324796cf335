/*
 * Takes the loose pieces off a cell grid and puts newly generated ones of the same colours in
 * their place, in one of two ways. Both use a Placement made for a single shuffle: TakePieces
 * empties cells and counts the pieces by colour in _left, and the later steps draw on that stock
 * to fill the open cells. One way sets up a swap and then fills up while avoiding matches; the
 * other lays finished lines, resettles the power-ups and fills up at random. Cells flagged in
 * _isClosed are not filled, so the order of the steps matters.
 */
#include "switcher/simulation/ShufflePlacement.h"

#include "core/Random.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/ItemGenerator.h"

#include <algorithm>
#include <span>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int lineLength = 3;
constexpr int maxDrawsPerCell = 100;

constexpr GridCoordinate left{-1, 0}, right{1, 0}, up{0, 1}, down{0, -1};
constexpr GridCoordinate here{0, 0};

// Three pieces of one colour beside a hole: one of them moves into it and completes the line.
struct MovePattern
{
    // Both fields are offsets from the visited cell. For {{here, up, down + down}, down} at (2, 3)
    // the pieces stand at (2, 3), (2, 4) and (2, 1) and the hole is (2, 2); the piece from (2, 1)
    // moves up into it, and the line runs from y 2 to y 4.
    std::array<GridCoordinate, lineLength> Pieces;
    GridCoordinate Hole;
};

// The last one that fits is taken.
constexpr MovePattern movePatterns[] = {
    {{right, up, down}, here},
    {{left, up, down}, here},
    {{up, right, left}, here},
    {{down, right, left}, here},
    {{here, up, down + down}, down},
    {{here, down, up + up}, up},
    {{here, left, right + right}, right},
    {{here, right, left + left}, left},
    {{here, up, up + up + left}, up + up},
    {{here, up, up + up + right}, up + up},
    {{here, down, down + down + left}, down + down},
    {{here, down, down + down + right}, down + down},
    {{here, left, left + left + up}, left + left},
    {{here, left, left + left + down}, left + left},
    {{here, right, right + right + up}, right + right},
    {{here, right, right + right + down}, right + right},
};

constexpr std::array<GridCoordinate, lineLength> readyLines[] = {
    {here, up, up + up},          {here, down, down + down}, {here, left, left + left},
    {here, right, right + right}, {here, right, left},       {here, up, down}};

// Cells that make a match with the one in the middle. All but the last two rule a colour out at once; a cell
// between two equal pieces is noticed only when its colour has been drawn.
constexpr std::array<GridCoordinate, 3> matchingNeighbours[] = {{left, left + left, left + left},
                                                                {down, down + down, down + down},
                                                                {right, right + right, right + right},
                                                                {up, up + up, up + up},
                                                                {right, up, up + right},
                                                                {right, down, down + right},
                                                                {left, up, up + left},
                                                                {left, down, down + left},
                                                                {up, down, down},
                                                                {left, right, right}};
// Leaves out the two groups that have the cell in between. They are told apart by their place at
// the end of the table alone, so a new group belongs before them.
constexpr std::span outerNeighbours(matchingNeighbours, std::size(matchingNeighbours) - 2);

bool IsShufflable(const GridCell& cell)
{
    return cell.Item && cell.Item->IsPiece() && !cell.NonInteractable && !cell.Overlay;
}

// One shuffle at work. Cells are visited row by row from the bottom, each row from the left.
class Placement
{
public:
    Placement(CellGrid& grid, ItemGenerator& generator, Core::RandomSource& random)
        : _grid(grid)
        , _generator(generator)
        , _random(random)
        , _isClosed(grid.CellCount())
    {
    }

    ShuffledItems Items;

    // Must run first, since it fills the stock for all later draws. A cell whose piece is taken
    // stays open, while cells that were empty, blocked or overlaid are closed, as they gave no
    // piece to the stock. Cells with other items need no closing, because IsOpen refuses an
    // occupied cell.
    void TakePieces(bool movesPowerUps)
    {
        ForEachCell(
            [&](GridCoordinate coordinate, const GridCell& cell)
            {
                if (IsShufflable(cell))
                {
                    GridItem* piece = std::exchange(_grid.Edit(cell).Item, nullptr);
                    // PutPiecesBack finds the old cell through this position, so it is set to the
                    // exact cell first.
                    piece->Position = coordinate.ToVector2();
                    Items.RemovedPieces[ColorOf(*piece)].push_back(piece);
                    ++_left[ColorOf(*piece)];
                }
                else if (!cell.Item || cell.NonInteractable || cell.Overlay ||
                         (!movesPowerUps && cell.Item->IsPowerUp()))
                    Close(coordinate);
            });
    }

    // Valid only while no new item has been placed, as after a failed PlaceMove, since it writes
    // into the cells without looking. The stock and the closed cells are not reset.
    void PutPiecesBack()
    {
        for (const auto& pieces : Items.RemovedPieces)
            for (GridItem* piece : pieces)
                _grid.Edit(ToGridCoord(piece->Position))->Item = piece;
    }

    // --- A swap that makes a match

    bool PlaceMove()
    {
        const std::vector<int> colors = ColorsLeft(lineLength);
        if (colors.empty())
            return false;
        const int color = Pick(colors);
        std::vector<std::pair<GridCoordinate, const MovePattern*>> candidates;
        ForEachOpenCell(
            [&](GridCoordinate coordinate)
            {
                // The hole must be open as well: it gets a piece of its own in FillWithoutMatches,
                // and that is the piece the third one is swapped with.
                const auto fits = [&](const MovePattern& pattern)
                { return IsOpen(coordinate + pattern.Hole) && AreOpen(coordinate, pattern.Pieces); };
                const auto last = std::find_if(std::rbegin(movePatterns), std::rend(movePatterns), fits);
                if (last != std::rend(movePatterns))
                    candidates.emplace_back(coordinate, &*last);
            });
        if (candidates.empty())
            return false;
        const auto& [coordinate, pattern] = Pick(candidates);
        PlaceLine(coordinate, pattern->Pieces, color);
        return true;
    }

    // A match is looked for at the last of its cells to be filled, since a check sees just the
    // pieces already on the board. Those of PlaceMove are among them, which is what speaks against
    // their colour in the hole.
    void FillWithoutMatches()
    {
        ForEachOpenCell(
            [&](GridCoordinate coordinate)
            {
                const ColorSet conflicts = FindConflicts(coordinate);
                std::vector<int> allowed = ColorsLeft(1);
                std::erase_if(allowed, [&](int color) { return conflicts[color]; });
                if (allowed.empty())
                    return FillBySwap(coordinate, conflicts);
                int color = Pick(allowed);
                // The first draw is above, so at most 99 more follow here. The limit ends the loop
                // when no allowed colour fits, for instance when only colour 1 is left and stands
                // on both sides of the cell; the last draw is then placed although it matches.
                for (int draw = 1; draw < maxDrawsPerCell && MakesMatch(coordinate, color); ++draw)
                    color = Pick(allowed);
                PlacePiece(coordinate, color);
            });
    }

    // --- The booster

    void PlaceReadyLines()
    {
        std::vector<std::pair<GridCoordinate, const std::array<GridCoordinate, lineLength>*>> candidates;
        ForEachOpenCell(
            [&](GridCoordinate coordinate)
            {
                std::vector<const std::array<GridCoordinate, lineLength>*> fitting;
                for (const auto& line : readyLines)
                    if (AreOpen(coordinate, line))
                        fitting.push_back(&line);
                if (!fitting.empty())
                    candidates.emplace_back(coordinate, Pick(fitting));
            });
        if (candidates.empty())
            return;
        // One to three lines. Fewer are laid when no colour has three pieces left or the
        // candidates run out.
        for (int lines = 1 + Core::PickIndex(_random, 3); lines > 0; --lines)
        {
            const std::vector<int> colors = ColorsLeft(lineLength);
            if (colors.empty())
                return;
            const int color = Pick(colors);
            while (!candidates.empty())
            {
                const int index = Core::PickIndex(_random, static_cast<int>(candidates.size()));
                const auto [coordinate, line] = candidates[index];
                // A line laid earlier may have taken some of these cells, so the candidate is
                // tested again. The one just used stays in the list and is dropped when it is next
                // drawn.
                if (AreOpen(coordinate, *line))
                {
                    PlaceLine(coordinate, *line, color);
                    break;
                }
                candidates.erase(candidates.begin() + index);
            }
        }
    }

    // Runs after PlaceReadyLines, for which the cells of the power-ups were still occupied, and
    // before FillByChance, which would take the cells beside the goals. A cell freed here can be
    // filled again unless TakePieces closed it. The new items keep the type of the old ones.
    void MovePowerUps(const std::vector<Goal>& goals)
    {
        ForEachCell(
            [&](GridCoordinate, const GridCell& cell)
            {
                if (cell.Item && cell.Item->IsPowerUp() && !cell.Overlay)
                    Items.RemovedPowerUps.push_back(std::exchange(_grid.Edit(cell).Item, nullptr));
            });
        if (Items.RemovedPowerUps.empty())
            return;

        std::vector<std::pair<GridCoordinate, int>> candidates;
        ForEachOpenCell([&](GridCoordinate coordinate)
                        { candidates.emplace_back(coordinate, CountGoalsBeside(coordinate, goals)); });
        for (const GridItem* removed : Items.RemovedPowerUps)
        {
            if (candidates.empty())
                return;
            // Several cells can share the highest count, and one of them is drawn: counts of 0, 2,
            // 1, 2 give the indices 1 and 3.
            const int best = std::ranges::max(candidates, {}, &std::pair<GridCoordinate, int>::second).second;
            std::vector<int> indices;
            for (int index = 0; index < std::ssize(candidates); ++index)
                if (candidates[index].second == best)
                    indices.push_back(index);
            const int chosen = Pick(indices);
            Items.PlacedPowerUps.push_back(&_generator.GenerateNewItemWithoutView(
                candidates[chosen].first, removed->Type, GridColor::None));
            candidates.erase(candidates.begin() + chosen);
        }
    }

    // Matches are allowed here. Each colour is in the list once however many pieces of it are
    // left, so one with a single piece enters the draw just like one with ten.
    void FillByChance()
    {
        ForEachOpenCell(
            [&](GridCoordinate coordinate)
            {
                if (const std::vector<int> colors = ColorsLeft(1); !colors.empty())
                    PlacePiece(coordinate, Pick(colors));
            });
    }

private:
    using ColorSet = std::array<bool, ShuffledItems::ColorCount>;

    // The number serves as an index into arrays of four, so a piece must have one of the colours 0
    // to 3.
    static int ColorOf(const GridItem& piece) { return static_cast<int>(piece.Color); }

    template <class Visit>
    void ForEachCell(Visit&& visit)
    {
        for (int index = 0; index < _grid.CellCount(); ++index)
            visit(GridCoordinate::GetCoord(index, _grid.Width()), _grid.GetAtIndex(index));
    }
    template <class Visit>
    void ForEachOpenCell(Visit&& visit)
    {
        ForEachCell(
            [&](GridCoordinate coordinate, const GridCell&)
            {
                if (IsOpen(coordinate))
                    visit(coordinate);
            });
    }

    void Close(GridCoordinate coordinate) { _isClosed[coordinate.GetIndex(_grid.Width())] = true; }
    bool IsOpen(GridCoordinate coordinate) const
    {
        const GridCell* cell = _grid.Get(coordinate);
        return cell && !cell->Item && !cell->NotTargetable() &&
               !_isClosed[coordinate.GetIndex(_grid.Width())];
    }
    bool AreOpen(GridCoordinate center, std::span<const GridCoordinate> offsets) const
    {
        return std::ranges::all_of(offsets, [&](GridCoordinate offset) { return IsOpen(center + offset); });
    }

    template <class T>
    const T& Pick(const std::vector<T>& list)
    {
        return list[Core::PickIndex(_random, static_cast<int>(list.size()))];
    }

    // The colours of which at least so many pieces wait to be placed.
    std::vector<int> ColorsLeft(int count) const
    {
        std::vector<int> colors;
        for (int color = 0; color < ShuffledItems::ColorCount; ++color)
            if (_left[color] >= count)
                colors.push_back(color);
        return colors;
    }

    void PlacePiece(GridCoordinate coordinate, int color)
    {
        // The colour must come from ColorsLeft, or the stock falls below zero. PlaceLine uses
        // three pieces, hence its callers ask for colours with at least lineLength left.
        --_left[color];
        Items.PlacedPieces[color].push_back(&_generator.GenerateNewItemWithoutView(
            coordinate, GridItemType::Piece, static_cast<GridColor>(color)));
    }

    void PlaceLine(GridCoordinate center, std::span<const GridCoordinate> offsets, int color)
    {
        for (const GridCoordinate offset : offsets)
        {
            PlacePiece(center + offset, color);
            Close(center + offset); // it stays there
        }
    }

    // Marks the colours that would complete an outer group around the cell. Colour 2 at left and
    // left + left sets entry 2, whatever the cell itself holds; FillBySwap relies on that when it
    // asks about an occupied cell.
    ColorSet FindConflicts(GridCoordinate coordinate) const
    {
        ColorSet conflicts{};
        for (const auto& group : outerNeighbours)
        {
            const GridCell* first = _grid.Get(coordinate + group[0]);
            const auto color = first ? first->GetPieceColor() : std::nullopt;
            const auto isSame = [&](GridCoordinate offset)
            {
                const GridCell* cell = _grid.Get(coordinate + offset);
                return cell && cell->GetPieceColor() == color;
            };
            // Without the test of color, a group of cells that hold no piece would pass, as two
            // empty optionals are equal.
            if (color && std::ranges::all_of(group, isSame))
                conflicts[static_cast<int>(*color)] = true;
        }
        return conflicts;
    }

    bool MakesMatch(GridCoordinate coordinate, int color) const
    {
        const auto isSame = [&](GridCoordinate offset)
        { return GetFreePieceColor(_grid, coordinate + offset) == static_cast<GridColor>(color); };
        return std::ranges::any_of(matchingNeighbours,
                                   [&](const auto& group) { return std::ranges::all_of(group, isSame); });
    }

    // No colour that is left suits the cell. Another piece suits it, and one that is left suits that piece's
    // place.
    void FillBySwap(GridCoordinate coordinate, const ColorSet& conflicts)
    {
        // Say only colour 0 is left and would match here. A piece of colour 1 placed earlier moves
        // here if colour 1 does not conflict, and its old cell gets colour 0 if that does not
        // conflict there. The first such cell in index order is taken.
        for (int index = 0; index < _grid.CellCount(); ++index)
        {
            const GridCell& cell = _grid.GetAtIndex(index);
            // Closed cells include those of PlaceMove, whose pieces must keep their places for the
            // swap to exist.
            const auto moving = _isClosed[index] ? std::nullopt : cell.GetPieceColor();
            if (!moving || conflicts[static_cast<int>(*moving)])
                continue;
            const GridCoordinate from = GridCoordinate::GetCoord(index, _grid.Width());
            const ColorSet conflictsThere = FindConflicts(from);
            std::vector<int> replacements = ColorsLeft(1);
            std::erase_if(replacements, [&](int color) { return conflictsThere[color]; });
            if (replacements.empty())
                continue;
            const int color = Pick(replacements);
            // The piece leaves its cell before the new one is generated there. It is already
            // listed in PlacedPieces, so just the new piece is added.
            GridItem* piece = std::exchange(_grid.Edit(cell).Item, nullptr);
            piece->PlaceAt(coordinate);
            _grid.Edit(coordinate)->Item = piece;
            PlacePiece(from, color);
            return;
        }
    }

    int CountGoalsBeside(GridCoordinate coordinate, const std::vector<Goal>& goals) const
    {
        // Goals are compared by type, without colour, so pieces are left out: a goal for pieces of
        // one colour would otherwise count those of every colour.
        const auto isWanted = [&goals](const GridItem* item)
        {
            return item && item->Type != GridItemType::Piece &&
                   std::ranges::any_of(goals, [item](const Goal& goal) { return goal.Type == item->Type; });
        };
        int count = 0;
        for (const GridCoordinate neighbour : {left, down, right, up})
            count += isWanted(_grid.GetItem(coordinate + neighbour));
        const GridCell* cell = _grid.Get(coordinate + left);
        return count + (cell && isWanted(cell->Base));
    }

    CellGrid& _grid;
    ItemGenerator& _generator;
    Core::RandomSource& _random;
    std::vector<bool> _isClosed;
    std::array<int, ShuffledItems::ColorCount> _left{};
};

} // namespace

// Stops at the first colour that reaches three: pieces of the colours 0, 1, 0, 2, 0 give true at
// the fifth. It does not look for room for a pattern, so ShuffleForAMove can still come back
// empty.
bool CanBeShuffled(const CellGrid& grid)
{
    std::array<int, ShuffledItems::ColorCount> counts{};
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        if (IsShufflable(cell) && ++counts[static_cast<int>(cell.Item->Color)] >= lineLength)
            return true;
    }
    return false;
}

std::optional<ShuffledItems> ShuffleForAMove(CellGrid& grid, ItemGenerator& generator,
                                             Core::RandomSource& random)
{
    Placement placement(grid, generator, random);
    placement.TakePieces(false);
    if (!placement.PlaceMove())
    {
        placement.PutPiecesBack();
        return std::nullopt;
    }
    placement.FillWithoutMatches();
    // Items is a member, so without std::move its lists would be copied.
    return std::move(placement.Items);
}

ShuffledItems ShuffleWithReadyLines(CellGrid& grid, ItemGenerator& generator, Core::RandomSource& random,
                                    const IGoalsHandler& goals)
{
    Placement placement(grid, generator, random);
    placement.TakePieces(true);
    placement.PlaceReadyLines();
    placement.MovePowerUps(goals.GetCurrentGoalItems());
    placement.FillByChance();
    return std::move(placement.Items);
}

} // namespace Vorsk::Switcher
