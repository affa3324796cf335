/*
 * Checks the questions that the game asks of a match-3 board, the joining of overlapping matches
 * and the debug log of actions. Boards are written as text with the top row first, while
 * coordinates count from the lower left corner, so the last text row is row 0. No state is shared
 * between tests: each builds its own input, asks and compares plain values.
 */
#include "core/Random.h"
#include "switcher/board/ActionDebugger.h"
#include "switcher/board/ColumnQueries.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/PlainBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>
#include <vector>

using namespace Vorsk::Switcher;
using testing::ElementsAre;
using testing::UnorderedElementsAre;
using Vorsk::Switcher::Testing::PlainBoard;

TEST(ColumnQueries, LookForRoomFromTheTop)
{
    struct Answers
    {
        // The void is the lowest one, or -1 without any. The empty row is the one above the
        // topmost item, so holes beneath an item do not count: R . . B gives 4.
        int FirstVoid, FirstEmpty; // rows
        // The count goes down through voids and ends at the first resting item: R # . B gives 1
        // for the cell beyond the void, R B # . gives 0 because B is in the way.
        int FreeBelow;             // the topmost row
        // A gap needs something other than void beneath it, so a column of voids down to the floor
        // has none.
        bool HasGap, HasRoomUnderGap;
        bool operator==(const Answers&) const = default;
    };
    const struct
    {
        const char* Column; // the top row first; one more row is above it
        Answers Expected;
    } cases[] = {{"R\n.\n.\nB", {-1, 4, 2, false, false}}, {"R\n.\n#\nB", {1, 4, 1, true, false}},
                 {"R\n#\n.\nB", {2, 4, 1, true, true}},    {"R\nB\n#\n.", {1, 4, 0, true, true}},
                 {"#\n#\nR\nB", {2, 2, 0, true, false}},   {"#\n#\n#\n#", {0, 4, 0, false, false}}};
    for (const auto& [column, expected] : cases)
    {
        PlainBoard board(column);
        FillUpperGridWithCells(board.Grid);
        const GridCoordinate top(0, 3);
        const Answers answers{FindFirstVoidRowIndexInColumn(board.Grid, 0),
                              FindFirstEmptyRowIndex(board.Grid, 0),
                              CountEmptyCellsOrFallingItemsBelow(board.Grid, top),
                              HasValidVoidCellBelow(board.Grid, top), CanFallThroughVoid(board.Grid, top)};
        EXPECT_EQ(answers, expected) << column;
        EXPECT_EQ(HasEmptyCellOrFallingItemsBelow(board.Grid, top), expected.FreeBelow > 0) << column;
        EXPECT_EQ(FindFirstEmptyRowIndexAboveGridHeight(board.Grid, 0), 4) << column;
    }

    // What falls already takes the room.
    PlainBoard board("R\nB\n#\n.");
    // B now counts as free together with the empty cell in row 0, hence 2. But B itself will fill
    // that cell, so R cannot fall through as well.
    board.Grid.SetStateOnItem(*board.Grid.GetItem({0, 2}), GridItemState::Falling);
    EXPECT_EQ(CountEmptyCellsOrFallingItemsBelow(board.Grid, {0, 3}), 2);
    EXPECT_FALSE(CanFallThroughVoid(board.Grid, {0, 3}));

    EXPECT_EQ(CountEmptyCellsOrFallingItemsBelow(board.Grid, {-1, 3}), 0);
    EXPECT_FALSE(CanFallThroughVoid(board.Grid, {1, 3}));
}

TEST(BoardQueries, PickOnlyWhatFits)
{
    Vorsk::Core::MersenneTwisterRandom random(25);
    const PlainBoard board("R! B x\nR~ R B");
    // Each longer set of excluded cells uncovers the next choice: the box at (2, 1), then the sand
    // at (0, 0), then the ice at (0, 1).
    const CoordinateSet box{{2, 1}};
    const CoordinateSet boxAndSand{{2, 1}, {0, 0}};
    const CoordinateSet allButOne{{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}};
    std::set<int> columns;
    for (int i = 0; i < 20; ++i)
    {
        columns.insert(GetAnyPieceOfColor(board.Grid, random, GridColor::Red).X);
        EXPECT_EQ(GetBlockerTarget(board.Grid, random, {}), GridCoordinate(2, 1));
        EXPECT_EQ(GetBlockerTarget(board.Grid, random, box), GridCoordinate(0, 0));
        EXPECT_EQ(GetBlockerTarget(board.Grid, random, boxAndSand), GridCoordinate(0, 1));
        EXPECT_EQ(GetRandomCoordinate(board.Grid, random, allButOne), GridCoordinate(1, 1));
    }
    EXPECT_THAT(columns, ElementsAre(0, 1)); // not the one under ice
    EXPECT_EQ(GetAnyPieceOfColor(board.Grid, random, GridColor::Green), GridCoordinate::Null);
    EXPECT_EQ(GetBlockerTarget(PlainBoard("R").Grid, random, {}), GridCoordinate::Null);
}

TEST(BoardQueries, FloodWhatTouches)
{
    const PlainBoard board("R R B\nB R R\nR B B");
    const auto isRed = [](const GridCell& cell) { return cell.GetPieceColor() == GridColor::Red; };
    // The red cell (0, 0) meets (1, 1) just at a corner and stays out, so diagonal neighbours do
    // not touch.
    EXPECT_THAT(FloodFill(board.Grid, {0, 2}, isRed),
                UnorderedElementsAre(GridCoordinate(0, 2), GridCoordinate(1, 2), GridCoordinate(1, 1),
                                     GridCoordinate(2, 1)));
    EXPECT_THAT(FloodFill(board.Grid, {2, 0}, isRed).front(), GridCoordinate(2, 0)); // though it is blue
}

TEST(BoardQueries, CompareFreePieces)
{
    PlainBoard board("R R R B R! x");
    const auto compare = [&](std::vector<GridCoordinate> cells)
    { return IsSameColorAndType(board.Grid, cells); };
    EXPECT_EQ(compare({{0, 0}, {1, 0}, {2, 0}}), GridColor::Red);
    // No cells give the colour None, which a caller must tell apart from nullopt, the answer for
    // cells that do not match.
    EXPECT_EQ(compare({}), GridColor::None);
    EXPECT_EQ(compare({{2, 0}, {3, 0}}), std::nullopt);
    EXPECT_EQ(compare({{2, 0}, {4, 0}}), std::nullopt);
    EXPECT_EQ(compare({{5, 0}}), std::nullopt);
    EXPECT_EQ(compare({{0, 0}, {-1, 0}}), std::nullopt);
    board.Grid.SetStateOnItem(*board.Grid.GetItem({1, 0}), GridItemState::Falling);
    EXPECT_EQ(compare({{0, 0}, {1, 0}, {2, 0}}), std::nullopt);
}

TEST(Matcher, JoinsWhatOverlaps)
{
    std::vector<Match> higher{{GridItemType::Bomb, {0, 0}, GridColor::Red, {{0, 0}, {1, 0}}}};
    std::vector<Match> lower{{GridItemType::Piece, {1, 0}, GridColor::Red, {{1, 0}, {2, 0}}},
                             {GridItemType::Missile, {1, 0}, GridColor::Red, {{1, 0}, {1, 1}}},
                             {GridItemType::Piece, {5, 0}, GridColor::Red, {{5, 0}}}};
    // Only lower matches of the given type are joined: the first piece match shares (1, 0) and
    // adds (2, 0), without listing the shared cell twice. The missile match overlaps too but stays
    // for now.
    RemoveOverlappingMatches(higher, lower, GridItemType::Piece);
    EXPECT_THAT(higher[0].Coordinates,
                ElementsAre(GridCoordinate(0, 0), GridCoordinate(1, 0), GridCoordinate(2, 0)));
    ASSERT_EQ(lower.size(), 2u);
    // With None the type no longer matters: the missile match adds (1, 1), which makes four cells.
    // The match at (5, 0) overlaps nothing and is left.
    RemoveOverlappingMatches(higher, lower, GridItemType::None);
    EXPECT_EQ(higher[0].Coordinates.size(), 4u);
    EXPECT_EQ(lower.size(), 1u);
}

TEST(ActionDebugger, KeepsRoundsApart)
{
    const PlainBoard board("R");
    ActionDebugger actions;
    actions.NewGame();
    actions.ActionTaken({1, 2}, Actions::CellStateChangeSet, "Swapping");
    actions.StackTraceSaver("from the swap");
    actions.BumpTick();
    actions.ActionTaken({0, 0}, Actions::ItemFallingReset, *board.Grid.GetItem({0, 0}), "landed");
    // Closes the round: its actions and stack traces move into the lists by round, and the active
    // list starts empty.
    actions.BumpMatch();
    actions.ActionTaken({3, 3}, Actions::CellWasNotEmpty);
    actions.BumpMatch();

    EXPECT_TRUE(actions.GetActiveActions().empty());
    ASSERT_EQ(actions.GetRoundActions().size(), 2u);
    const auto& first = actions.GetRoundActions().at(0);
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first[0].ItemIndex, -1);
    EXPECT_EQ(first[1].Tick, 1);
    EXPECT_EQ(first[1].ExtraData, "Piece : Red landed");
    EXPECT_EQ(actions.GetRoundActions().at(1).size(), 1u);
    EXPECT_EQ(actions.GetRoundStackTraces().at(0), ActionDebugger::StackTraces{"from the swap"});
    EXPECT_TRUE(actions.GetRoundStackTraces().at(1).empty());
}
