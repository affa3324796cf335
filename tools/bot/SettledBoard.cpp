/*
 * Searches a board that should have come to rest for the first fault, or draws it as text. The
 * search goes cell by cell through the full grid from row 0 up, and asks the matcher for matches
 * left over only when no cell is at fault. The drawing covers the Height() rows alone.
 */
#include "tools/bot/SettledBoard.h"

#include "engine/base/Record.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/DefaultMatcher.h"

#include <iomanip>
#include <sstream>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr GridItemState passingStates = GridItemState::Swapping | GridItemState::SwappingBack |
                                        GridItemState::MarkedForRemoval | GridItemState::Falling |
                                        GridItemState::MarkedForActivation | GridItemState::Active |
                                        GridItemState::TargetedByColorBomb | GridItemState::PrebookedByItem;
constexpr GridCellState passingCellStates =
    GridCellState::Swapping | GridCellState::ToBeOccupied | GridCellState::CellSpawnReserved;

std::string NameOf(const GridItem& item)
{
    return std::string(Engine::EnumName(item.Type));
}

std::string DrawCell(const GridCell& cell)
{
    // An item replaces the sign of the bare cell, then the marks are appended: a missile with
    // something under it becomes "Miss~". Four letters and two marks make six at most, so the
    // columns of seven in DrawBoard never touch.
    std::string text = cell.IsVoid() ? "#" : ".";
    if (cell.Item)
        text = cell.Item->IsPiece() ? std::string(Engine::EnumName(cell.Item->Color)).substr(0, 1)
                                    : NameOf(*cell.Item).substr(0, 4);
    if (cell.Base)
        text += '~';
    if (cell.Overlay)
        text += '!';
    return text;
}

} // namespace

std::string FindFaultOfSettledBoard(const CellGrid& grid)
{
    for (int y = 0; y < grid.FullHeight(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCell& cell = *grid.GetFullGrid(x, y);
            const auto describe = [&] { return " at " + GridCoordinate(x, y).ToString() + " "; };
            if (HasAny(cell.State, passingCellStates))
                return "Cell" + describe() + "stays in state " + std::to_string(static_cast<int>(cell.State));
            // Looks at the base first, so its fault is the one reported if several items of a cell
            // are stuck.
            for (const GridItem* item : {cell.Base, cell.Item, cell.Overlay})
                if (item && HasAny(item->State(), passingStates))
                    return NameOf(*item) + describe() + "stays in state " +
                           std::to_string(static_cast<int>(item->State()));
            // Compared exactly: an item that stopped a fraction off its cell is a fault too.
            if (cell.Item && cell.Item->Position != GridCoordinate(x, y).ToVector2())
                return NameOf(*cell.Item) + describe() + "hangs beside its cell";
        }
    const std::vector<Match> matches = DefaultMatcher().GetMatches(grid);
    return matches.empty() ? "" : "Nobody took the match at " + matches[0].Coordinates[0].ToString();
}

std::string DrawBoard(const CellGrid& grid)
{
    std::ostringstream picture;
    // Row 0 is the lowest, so the rows are written from the highest index down.
    for (int y = grid.Height() - 1; y >= 0; --y)
    {
        picture << '\n' << std::left;
        for (int x = 0; x < grid.Width(); ++x)
            picture << std::setw(7) << DrawCell(*grid.Get(x, y));
    }
    return picture.str();
}

} // namespace Vorsk::Bot
