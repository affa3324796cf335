/*
 * Answers questions about a board by scanning its cells, and sets the marks a board needs before
 * play. Random picks first gather candidates in scan order and then draw once through Pick, except
 * GetRandomCoordinate, which draws places until one is allowed. The filters differ from one
 * function to the next: IsValidItem rejects overlays, closed cells and items that fall or leave,
 * while the list functions test less, so swapping one for another changes the result. The queries
 * keep nothing between calls; the three functions at the end write through Edit, which marks the
 * columns they touch.
 */
#include "switcher/board/BoardQueries.h"

#include "core/Random.h"

#include <algorithm>
#include <array>

namespace Vorsk::Switcher
{

namespace
{

// The scan order fixes the order of the lists and so which candidate a given draw hits. Changing
// the loops would change the outcome of a level for the same random numbers.
template <class Visit>
void ForEachCell(const CellGrid& grid, Visit&& visit)
{
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
            visit(*grid.Get(x, y), GridCoordinate(x, y));
}

GridCoordinate Pick(const std::vector<GridCoordinate>& candidates, Core::RandomSource& random)
{
    return candidates.empty() ? GridCoordinate::Null : candidates[Core::PickIndex(random, candidates.size())];
}

// The condition runs only on cells that hold an item, so it may use cell.Item without a null
// check, as the callers below do.
template <class Condition>
GridCoordinate PickWhere(const CellGrid& grid, Core::RandomSource& random, Condition&& condition)
{
    std::vector<GridCoordinate> candidates;
    candidates.reserve(static_cast<std::size_t>(grid.CellCount()));
    ForEachCell(grid,
                [&](const GridCell& cell, GridCoordinate coordinate)
                {
                    if (cell.Item && condition(cell, coordinate))
                        candidates.push_back(coordinate);
                });
    return Pick(candidates, random);
}

// Gives the highest visible row of the column that is not void, or -1 when the whole column is
// void.
int TopmostPlayableRow(const CellGrid& grid, int x)
{
    int row = grid.Height() - 1;
    while (row >= 0 && grid.Get(x, row)->IsVoid())
        --row;
    return row;
}

} // namespace

bool IsValidItem(const GridCell& cell)
{
    return cell.Item && !cell.Item->IsStateSet(GridItemState::MarkedForRemoval) && !cell.Item->IsFalling() &&
           !cell.NonInteractable && !cell.Overlay;
}

bool IsValidPiece(const GridCell& cell)
{
    return IsValidItem(cell) && cell.Item->IsPiece();
}

bool HasAnyValidPiece(const CellGrid& grid)
{
    // The visible rows come first in the storage, so indices below CellCount never reach the rows
    // above the board.
    for (int index = 0; index < grid.CellCount(); ++index)
        if (IsValidPiece(grid.GetAtIndex(index)))
            return true;
    return false;
}

// Stricter than IsValidItem: the cell must also not be in a swap, and a coordinate outside the
// visible rows gives false.
bool CheckPositionForValidItem(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    return cell && IsValidItem(*cell) && !cell->IsStateSet(GridCellState::Swapping);
}

std::vector<GridItem*> GetItemsWhere(const CellGrid& grid,
                                     const std::function<bool(const GridItem&)>& condition)
{
    std::vector<GridItem*> items;
    for (const auto& [item, coordinate] : GetItemsAndCoordsWhere(grid, condition))
        items.push_back(item);
    return items;
}

// Items under an overlay are included here, unlike in GetItemsWhereInvertedX; only closed cells
// are left out before the condition is asked.
std::vector<std::pair<GridItem*, GridCoordinate>>
GetItemsAndCoordsWhere(const CellGrid& grid, const std::function<bool(const GridItem&)>& condition)
{
    std::vector<std::pair<GridItem*, GridCoordinate>> items;
    ForEachCell(grid,
                [&](const GridCell& cell, GridCoordinate coordinate)
                {
                    if (cell.Item && !cell.NonInteractable && condition(*cell.Item))
                        items.emplace_back(cell.Item, coordinate);
                });
    return items;
}

std::vector<GridItem*> GetItemsWhereInvertedX(const CellGrid& grid,
                                              const std::function<bool(const GridItem&)>& condition)
{
    std::vector<GridItem*> items;
    // Written out because ForEachCell goes through a row from the left. On a board 9 wide each row
    // is read from column 8 down to 0, while the rows still go upwards.
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = grid.Width() - 1; x >= 0; --x)
        {
            const GridCell& cell = *grid.Get(x, y);
            if (cell.Item && !cell.NonInteractable && !cell.Overlay && condition(*cell.Item))
                items.push_back(cell.Item);
        }
    return items;
}

// Asks the cell itself whether it can be targeted, where the item lists above look only at
// NonInteractable.
std::vector<GridCoordinate> GetCoordinatesWhere(const CellGrid& grid,
                                                const std::function<bool(const GridItem&)>& condition)
{
    std::vector<GridCoordinate> coordinates;
    ForEachCell(grid,
                [&](const GridCell& cell, GridCoordinate coordinate)
                {
                    if (cell.Item && !cell.NotTargetable() && condition(*cell.Item))
                        coordinates.push_back(coordinate);
                });
    return coordinates;
}

bool AnyActiveColorBombs(const CellGrid& grid)
{
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridItem* item = grid.GetAtIndex(index).Item;
        if (item && item->Type == GridItemType::Colorbomb &&
            item->IsStateSet(GridItemState::MarkedForActivation))
            return true;
    }
    return false;
}

bool CanFire(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    // An item already marked for activation is refused, so it is not set off twice. A colour bomb
    // also needs at least one valid piece somewhere on the board; that scan stands last, so it
    // runs only for a colour bomb that has passed the other tests.
    return cell && cell->Item && cell->Item->CanActivate() && !cell->Overlay && !cell->NotTargetable() &&
           !cell->Item->IsStateSet(GridItemState::MarkedForActivation) &&
           (cell->Item->Type != GridItemType::Colorbomb || HasAnyValidPiece(grid));
}

GridItem* GetAnyPiece(const CellGrid& grid, Core::RandomSource& random)
{
    return grid.GetItem(
        PickWhere(grid, random, [](const GridCell& cell, GridCoordinate) { return IsValidPiece(cell); }));
}

GridCoordinate GetAnyPieceOfColor(const CellGrid& grid, Core::RandomSource& random, GridColor color)
{
    return PickWhere(grid, random,
                     [color](const GridCell& cell, GridCoordinate)
                     { return IsValidPiece(cell) && cell.Item->Color == color; });
}

GridCoordinate GetAnyValidItem(const CellGrid& grid, Core::RandomSource& random, const CoordinateSet& ignored)
{
    return PickWhere(grid, random,
                     [&](const GridCell& cell, GridCoordinate coordinate) {
                         // Items made of several cells are left out, whichever of their cells is
                         // looked at.
                         return IsValidItem(cell) && !cell.Item->IsMultiItem() &&
                                !ignored.contains(coordinate);
                     });
}

GridCoordinate GetAnyValidStoneThrowItem(const CellGrid& grid, Core::RandomSource& random,
                                         const CoordinateSet& ignored)
{
    return PickWhere(grid, random,
                     [&](const GridCell& cell, GridCoordinate coordinate)
                     {
                         // Narrower than GetAnyValidItem: blockers, power-ups, cells in a swap and
                         // items a colour bomb has targeted are refused too. The first two tests
                         // use the item before IsValidItem checks it for null, which holds only
                         // because PickWhere skips cells without one.
                         return !cell.Item->IsBlocker() && !cell.Item->IsPowerUp() && IsValidItem(cell) &&
                                !cell.IsStateSet(GridCellState::Swapping) &&
                                !cell.Item->IsStateSet(GridItemState::TargetedByColorBomb) &&
                                !ignored.contains(coordinate);
                     });
}

GridCoordinate GetBlockerTarget(const CellGrid& grid, Core::RandomSource& random,
                                const CoordinateSet& ignored)
{
    std::array<std::vector<GridCoordinate>, 3> targets; // the best first
    // Each cell goes into one list, that of its best layer: a blocker on a base counts as a
    // blocker only. With no blockers, two bases and five overlays, the draw is among the two
    // bases. Validity is not asked, so a blocker under an overlay is a target as well.
    ForEachCell(grid,
                [&](const GridCell& cell, GridCoordinate coordinate)
                {
                    const bool isBlocker = cell.Item && cell.Item->IsBlocker();
                    if ((isBlocker || cell.Base || cell.Overlay) && !ignored.contains(coordinate))
                        targets[isBlocker ? 0 : cell.Base ? 1 : 2].push_back(coordinate);
                });
    const auto best = std::ranges::find_if(targets, [](const auto& cells) { return !cells.empty(); });
    return best == targets.end() ? GridCoordinate::Null : Pick(*best, random);
}

GridCoordinate GetRandomCoordinate(const CellGrid& grid, Core::RandomSource& random,
                                   const CoordinateSet& ignored)
{
    GridCoordinate coordinate;
    // Draws again until the place is not ignored, so the number of draws varies and the loop ends
    // only if a place is left. The column is drawn before the row, in separate statements, which
    // keeps the order of the draws fixed. Void and empty cells can come out too.
    do
    {
        const int x = Core::PickIndex(random, grid.Width());
        coordinate = {x, Core::PickIndex(random, grid.Height())};
    } while (ignored.contains(coordinate));
    return coordinate;
}

std::vector<GridCoordinate> GetAdjacentCoordinates(const CellGrid& grid, GridCoordinate from)
{
    std::vector<GridCoordinate> neighbours;
    for (const GridCoordinate neighbour : {from.Right(), from.Up(), from.Left(), from.Down()})
        if (grid.IsInsideGrid(neighbour))
            neighbours.push_back(neighbour);
    return neighbours;
}

std::vector<GridCoordinate> FloodFill(const CellGrid& grid, GridCoordinate start,
                                      const std::function<bool(const GridCell&)>& fits)
{
    std::vector<GridCoordinate> reached;
    CoordinateSet visited;
    // The list is used as a stack, so the search goes deep first: neighbours are pushed right, up,
    // left, down, and the one below is therefore taken first. A cell can be pushed from several
    // sides before its turn comes, and the test on visited after the pop lets it into the result
    // only once.
    for (std::vector<GridCoordinate> next{start}; !next.empty();)
    {
        const GridCoordinate coordinate = next.back();
        next.pop_back();
        if (!visited.insert(coordinate).second)
            continue;
        reached.push_back(coordinate);
        for (const GridCoordinate neighbour : GetAdjacentCoordinates(grid, coordinate))
            if (!visited.contains(neighbour) && fits(*grid.Get(neighbour)))
                next.push_back(neighbour);
    }
    return reached;
}

GridColor GetFreePieceColor(const CellGrid& grid, GridCoordinate coordinate)
{
    // Falling is missing from this set, so a falling piece still gives its colour.
    // IsSameColorAndType needs pieces that lie still and tests for falling itself.
    constexpr GridItemState claimed = GridItemState::Swapping | GridItemState::SwappingBack |
                                      GridItemState::MarkedForRemoval | GridItemState::Active |
                                      GridItemState::TargetedByColorBomb | GridItemState::PrebookedByItem;
    const GridCell* cell = grid.Get(coordinate);
    const bool isFree = cell && !cell->IsVoid() && cell->Item && !cell->Overlay &&
                        cell->Item->Type == GridItemType::Piece && !HasAny(cell->Item->State(), claimed);
    return isFree ? cell->Item->Color : GridColor::None;
}

std::optional<GridColor> IsSameColorAndType(const CellGrid& grid,
                                            const std::vector<GridCoordinate>& coordinates)
{
    if (coordinates.empty())
        return GridColor::None;
    const GridColor color = GetFreePieceColor(grid, coordinates.front());
    // GetItem cannot be null here: all_of runs only when the shared colour is not None, and a cell
    // that gives this colour holds a piece. The comparison has to stay in front of the falling
    // test for that reason.
    const auto matches = [&](GridCoordinate coordinate)
    { return GetFreePieceColor(grid, coordinate) == color && !grid.GetItem(coordinate)->IsFalling(); };
    return color != GridColor::None && std::ranges::all_of(coordinates, matches) ? std::optional(color)
                                                                                 : std::nullopt;
}

bool IsAtRest(const CellGrid& grid)
{
    constexpr GridItemState busy = GridItemState::Swapping | GridItemState::SwappingBack |
                                   GridItemState::Falling | GridItemState::MarkedForRemoval |
                                   GridItemState::MarkedForActivation | GridItemState::TargetedByColorBomb |
                                   GridItemState::Active;
    // Includes the rows above the board, so an item still falling up there keeps the board from
    // being at rest.
    for (int y = 0; y < grid.FullHeight(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCell& cell = *grid.GetFullGrid(x, y);
            if (HasAny(cell.State, GridCellState::Swapping | GridCellState::CellSpawnReserved))
                return false;
            // An item that has landed under ice is held before its landing is over.
            const bool isLanding =
                cell.Item && cell.Item->LandingDelayTicks > 0 && !cell.ItemIsStaticByOverlay();
            if (isLanding || (cell.Item && HasAny(cell.Item->State(), busy)))
                return false;
        }
    return true;
}

// Looks down the column for room that would let the item drop. Items that can move are passed
// over, since they would drop too; a static item, or one held by its overlay, ends the search with
// false. With the item in row 3, a resting piece in row 2 and an empty open cell in row 1, the
// answer is true. Void cells are passed over as well, and reaching the bottom without finding room
// gives false.
bool IsItemAboutToFall(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    if (!cell || cell->IsFloor)
        return false;
    for (int y = coordinate.Y; y > 0; --y)
    {
        // Rows lie one after another in storage, so one width back is the same column a row lower.
        // The loop stops after row 0 has been looked at, which keeps the pointer inside the board.
        cell -= grid.Width(); // the one below
        if ((cell->Item && cell->Item->IsStatic()) || cell->ItemIsStaticByOverlay())
            return false;
        if (cell->Item ? cell->Item->IsStateSet(GridItemState::MarkedForRemoval) : !cell->IsVoid())
            return true;
    }
    return false;
}

// Slides a window of offsets down the column and keeps the rows in which it covers the most
// suitable cells. Both ends of an offset pair count: -1 to 1 across and 0 to 1 up make six cells.
// Rows that tie are gathered from the highest down, and one is drawn at random.
GridCoordinate GetSafeAreaForSpawn(const CellGrid& grid, GridCoordinate coordinate, GridItemType type,
                                   Engine::Vec2f width, Engine::Vec2f height, Core::RandomSource& random)
{
    const auto suits = [type](const GridCell& cell)
    {
        // An overlay fits on an open cell without one; a base also needs a piece there. For other
        // types nothing suits, and the result is Null.
        if (cell.IsVoid() || cell.Overlay)
            return false;
        return type == GridItemType::Overlay ||
               (type == GridItemType::Base && cell.Item && cell.Item->Type == GridItemType::Piece);
    };
    int best = 0;
    std::vector<GridCoordinate> candidates;
    // Starts one row above the visible board. Get gives null up there, so that row scores only if
    // the offsets reach down into the board.
    for (int row = grid.Height(); row >= 0; --row)
    {
        // A row with n suitable cells scores 2n - 1: none gives -1, one gives 1, three give 5. As
        // best starts at 0, a row without a suitable cell never becomes a candidate.
        int score = -1;
        for (int i = static_cast<int>(width.x); static_cast<float>(i) <= width.y; ++i)
            for (int j = static_cast<int>(height.x); static_cast<float>(j) <= height.y; ++j)
            {
                const GridCell* cell = grid.Get(coordinate.X + i, row + j);
                if (cell && suits(*cell))
                    score += 2;
            }
        if (score > best)
        {
            best = score;
            candidates.assign(1, {coordinate.X, row});
        }
        else if (score == best)
            candidates.emplace_back(coordinate.X, row);
    }
    return Pick(candidates, random);
}

std::vector<GridCoordinate> GetSafeIceAreaForSpawn(const CellGrid& grid, GridCoordinate coordinate)
{
    std::vector<GridCoordinate> cells;
    for (int row = grid.Height() - 1; row >= 0; --row)
    {
        const GridCell* cell = grid.Get(coordinate.X, row);
        // Only open cells that hold an item and have no overlay yet are taken. An item that falls
        // or is being removed is not ruled out.
        if (cell && !cell->IsVoid() && cell->Item && !cell->Overlay)
            cells.emplace_back(coordinate.X, row);
    }
    return cells;
}

void FillUpperGridWithCells(CellGrid& grid)
{
    // Cells start out void, and the rows above the board must be open for items to exist there.
    // Whatever such a cell held before is replaced.
    for (int y = grid.Height(); y < grid.FullHeight(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
            *grid.Edit({x, y}) = GridCell(GridCellType::Normal);
}

void UpdateFloorCells(CellGrid& grid)
{
    // The floor is the lowest cell of the column that is not void: with rows 0 and 1 void, row 2
    // gets the mark. A wholly void column gets none, and marks set earlier are not cleared.
    for (int x = 0; x < grid.Width(); ++x)
        for (int y = 0; y < grid.Height(); ++y)
            if (!grid.Get(x, y)->IsVoid())
            {
                grid.Edit({x, y})->IsFloor = true;
                break;
            }
}

// Closes the void cells above the highest playable one. In a column of height 9 whose top playable
// row is 6, rows 7 and 8 are marked; void cells further down are not.
void UpdateNonInteractableCells(CellGrid& grid)
{
    for (int x = 0; x < grid.Width(); ++x)
    {
        const int top = TopmostPlayableRow(grid, x);
        // A wholly void column is left unmarked; with top at -1 the loop below would mark all of
        // it.
        if (top < 0)
            continue;
        for (int y = top + 1; y < grid.Height(); ++y)
            grid.Edit({x, y})->NonInteractable = true;
    }
}

} // namespace Vorsk::Switcher
