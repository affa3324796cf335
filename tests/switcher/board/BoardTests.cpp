/*
 * Checks the rules of the board on small pictures, without running a simulation: which matches and
 * power-ups a shape gives, which swaps and taps are open, and which sizes and settings are
 * refused. PlainBoard turns a picture into a grid whose last text line is row 0, so (0, 0) is the
 * bottom left cell. The order of matches and moves counts too, since texts are compared whole and
 * moves are looked up by index.
 */
#include "core/Random.h"
#include "engine/base/Errors.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/PlainBoard.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/board/RandomFill.h"
#include "switcher/board/SwapRules.h"
#include "switcher/board/SwitcherSimulationSettings.h"

#include <gtest/gtest.h>

#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::PlainBoard;
using Vorsk::Switcher::Testing::PlainFactory;

namespace
{

std::string Describe(const std::vector<Match>& matches)
{
    std::string text;
    for (const Match& match : matches)
        text += std::string(Engine::EnumName(match.Type)) + " at " + match.PowerUpSpawnerPos.ToString() +
                " of " + std::to_string(match.Coordinates.size()) + "; ";
    return text;
}

} // namespace

TEST(Matcher, CreatesTheBestThatAShapeCanGive)
{
    // A single line of four or more has its spawn place at length / 2: 4 / 2 = 2, 5 / 2 = 2 and 6
    // / 2 = 3. A row of four gives a vertical lineblast, a column of four a horizontal one. Five
    // in a line outranks a crossing: the row of five with two more above its middle is a Colorbomb
    // of 5 + 2 = 7. In the 4 x 4 square the counts add up to 9 + 5 + 3 = 17 for 16 cells, so at
    // least one cell is counted twice.
    const struct
    {
        const char* Picture;
        const char* Matches;
    } cases[] = {
        {"R R R", "Piece at (0, 0) of 3; "},
        {"R R R R", "LineblastVertical at (2, 0) of 4; "},
        {"R R R R R", "Colorbomb at (2, 0) of 5; "},
        {"R R R R R R", "Colorbomb at (3, 0) of 6; "},
        {"R\nR\nR\nR", "LineblastHorizontal at (0, 2) of 4; "},
        {"R R\nR R", "Missile at (0, 0) of 4; "},
        {"R R\nR R\nR R", "Missile at (0, 1) of 6; "},
        {"R R R\nR R R\nR R R", "Bomb at (1, 1) of 9; "},
        {"R B G\nR G B\nR R R", "Bomb at (0, 0) of 5; "},
        {"R R R\nB R G\nG R B", "Bomb at (1, 2) of 5; "},
        {"B R G\nR R R\nG R B", "Bomb at (1, 1) of 5; "},
        {"B G R G B\nG B R B G\nR R R R R", "Colorbomb at (2, 0) of 7; "},
        {"R R R R\nR R R R\nR R R R\nR R R R",
         "Bomb at (2, 2) of 9; LineblastHorizontal at (0, 2) of 5; Piece at (1, 0) of 3; "},
        {"R R! R R", ""},
        {"G G G\nR R R", "Piece at (0, 0) of 3; Piece at (0, 1) of 3; "},
    };
    for (const auto& [picture, matches] : cases)
    {
        const PlainBoard board(picture);
        EXPECT_EQ(Describe(DefaultMatcher().GetMatches(board.Grid)), matches) << picture;
    }
}

TEST(Matcher, NamesWhatPassesThroughACell)
{
    // The answer depends on the cell asked about: in the same five, the middle gives a Colorbomb
    // and its neighbour a lineblast.
    const PlainBoard row("R R R R R");
    EXPECT_EQ(DefaultMatcher().HasMatchesFrom(row.Grid, {2, 0}).PiecesMatched, GridItemType::Colorbomb);
    EXPECT_EQ(DefaultMatcher().HasMatchesFrom(row.Grid, {1, 0}).PiecesMatched,
              GridItemType::LineblastHorizontal);
    const PlainBoard square("R R\nR R");
    const MatchesFrom found = DefaultMatcher().HasMatchesFrom(square.Grid, {0, 0});
    EXPECT_EQ(found.PiecesMatched, GridItemType::Missile);
    EXPECT_EQ(found.Coordinates.size(), 4u);
    EXPECT_TRUE(DefaultMatcher().HasMatchesFrom(PlainBoard("R B").Grid, {0, 0}).Coordinates.empty());
}

TEST(RandomFill, GivesTheSameBoardAndDrawsForASeed)
{
    PlainFactory items;
    CellGrid grid(9, 6, 6);
    for (int index = 0; index < grid.CellCount(); ++index)
        *grid.Edit(GridCoordinate::GetCoord(index, grid.Width())) = GridCell(GridCellType::Normal);
    Vorsk::Core::MersenneTwisterRandom random(25);
    RandomizeGrid(grid, 4, random, items);

    EXPECT_EQ(grid.ToString(), "\nGYGBRGGBB\nYBBRGYBYG\nRGGBBGBBY\nYBYRRBGGB\nRBGGBRGBB\nYGGBBRRBR\n");
    // The next draw shows how many the fill has used: one more or one fewer would shift it, even
    // if the board came out the same.
    EXPECT_EQ(random.NextUInt32(), 2747850987u);
    EXPECT_TRUE(DefaultMatcher().GetMatches(grid).empty());
    const std::vector<MatchFound> moves = FindPossibleSwaps(grid);
    ASSERT_EQ(moves.size(), 26u);
    // The G at (1, 0) changes places with the B above it and joins the G at (2, 1) and (3, 1).
    EXPECT_EQ(moves[0].first, GridCoordinate(1, 0));
    EXPECT_EQ(moves[0].second, GridCoordinate(1, 1));
}

TEST(PossibleMoves, TellsWhatASwapWouldDo)
{
    const PlainBoard line("B R G G\nR B R Y");
    const std::vector<MatchFound> moves = FindPossibleSwaps(line.Grid);
    ASSERT_EQ(moves.size(), 1u);
    // The red piece at (1, 1) drops between those at (0, 0) and (2, 0); the list holds just these
    // two, not the places swapped.
    EXPECT_EQ(
        moves[0],
        (MatchFound{
            {1, 1}, {1, 0}, GridItemType::Piece, {{2, 0}, {0, 0}}, MatchingType::Pieces, GridColor::Red}));

    const auto pair = FindPossibleSwaps(PlainBoard("O M").Grid);
    ASSERT_EQ(pair.size(), 1u);
    EXPECT_EQ(pair[0].mType, MatchingType::Booster);
    EXPECT_EQ(pair[0].coordinatesInvolved, std::vector<GridCoordinate>{GridCoordinate(1, 0)});

    EXPECT_TRUE(FindPossibleSwaps(PlainBoard("C a").Grid).empty());
    EXPECT_TRUE(FindPossibleSwaps(PlainBoard("R B\nG Y").Grid).empty());
    EXPECT_EQ(FindPossibleTaps(PlainBoard("O! M R\nB | C").Grid).size(), 3u);
}

TEST(PossibleMoves, LeaveOutPowerUpsThatWaitAboveTheBoard)
{
    PlainBoard board("# O\nR B");
    UpdateNonInteractableCells(board.Grid);
    // Set by hand into the void cell at the top of column 0, so only the O at (1, 1) is left to
    // tap.
    board.Grid.Edit({0, 1})->Item =
        board.Make(GridItemData{GridItemType::Bomb, GridColor::None, GridItemConfig::Default}, {0, 1});
    const std::vector<MatchFound> taps = FindPossibleTaps(board.Grid);
    ASSERT_EQ(taps.size(), 1u);
    EXPECT_EQ(taps[0].first, GridCoordinate(1, 1));
}

TEST(SwapRules, RefuseWhatMovesOrIsHeld)
{
    PlainBoard board("R B\n. s\nG Y!");
    const auto canSwap = [&](GridCoordinate from, GridCoordinate to)
    { return CanMakeSwap(board.Grid, from, to); };
    EXPECT_FALSE(canSwap({0, 2}, {1, 2})); // the red piece is about to fall
    EXPECT_FALSE(canSwap({0, 0}, {1, 0})); // ice
    EXPECT_FALSE(canSwap({0, 1}, {0, 0})); // nothing there to move
    EXPECT_TRUE(canSwap({0, 0}, {0, 1}));
    EXPECT_FALSE(canSwap({0, 0}, {1, 1})); // diagonal
    // The swap into the empty (0, 1) was allowed before; only the state of the red piece above it
    // changes here.
    board.Grid.SetStateOnItem(*board.Grid.GetItem({0, 2}), GridItemState::Falling);
    EXPECT_FALSE(canSwap({0, 0}, {0, 1})); // about to be filled

    PlainBoard top("R .");
    EXPECT_TRUE(CanMakeSwap(top.Grid, {0, 0}, {1, 0}));
    // The empty (1, 0) is the top cell of its column, so a spawner there keeps it for the next
    // piece. Resetting the spawner item of that column opens it again.
    SpawnerGrid spawners(2, 1);
    EXPECT_FALSE(CanMakeSwap(top.Grid, {0, 0}, {1, 0}, &spawners)); // the next piece enters there
    spawners._spawnerItems[1].reset();
    EXPECT_TRUE(CanMakeSwap(top.Grid, {0, 0}, {1, 0}, &spawners));
    // The board is one row high, so (0, 1) lies above it, and one step down to the right from
    // there is (1, 0), where the swap wants to go.
    GridItem& entering = top.Items.Create(GridItemType::Piece, GridColor::Blue, {});
    top.Grid.Edit({0, 1})->Item = &entering;
    top.Grid.SetStateOnItem(entering, GridItemState::FallingDiagonallyRight);
    EXPECT_FALSE(CanMakeSwap(top.Grid, {0, 0}, {1, 0})); // from above the board
}

TEST(GridCell, KnowsWhoHasBookedItAndWhoCameLast)
{
    const PlainBoard board("R B");
    const GridItem& first = *board.Grid.GetItem({0, 0});
    const GridItem& second = *board.Grid.GetItem({1, 0});
    ASSERT_NE(first.ItemIndex, second.ItemIndex);
    GridCell cell;
    cell.SetState(GridCellState::ToBeOccupied, &first);
    // Changes who set the state last, but leaves the booking, which came with ToBeOccupied, to the
    // first item.
    cell.SetState(GridCellState::CellSlideNotAvailable, &second);
    EXPECT_EQ(cell.BookedByIndex, first.ItemIndex);
    EXPECT_EQ(cell.StateSetByIndex, second.ItemIndex);
}

TEST(CellGrid, TurnsAndMirrorsWithItsItems)
{
    PlainBoard board("R B G\nY . .");
    // A half turn: the top row R B G comes out at the bottom as G B R. InverseForEoC then mirrors
    // left and right, so both together turn the board upside down.
    board.Grid.FlipGrid();
    EXPECT_EQ(Vorsk::Switcher::Testing::Draw(board.Grid), "\n. . Y\nG B R\n");
    EXPECT_EQ(board.Grid.GetItem({0, 0})->Position, (Engine::Vec2f{0, 0}));
    board.Grid.InverseForEoC();
    EXPECT_EQ(Vorsk::Switcher::Testing::Draw(board.Grid), "\nY . .\nR B G\n");
}

TEST(CellGrid, RefusesImpossibleSizes)
{
    // For 0 x 0 the width is the one reported. 10 and 128 are just over the limits, as 9 x 127 is
    // accepted below.
    const struct
    {
        int Width;
        int Height;
        const char* Parameter;
    } cases[] = {{0, 0, "width"}, {9, 0, "height"}, {10, 5, "width"}, {9, 128, "height"}};
    for (const auto& [width, height, parameter] : cases)
        try
        {
            CellGrid(width, height, 1);
            ADD_FAILURE() << width << " x " << height;
        }
        catch (const Engine::ArgumentError& error)
        {
            EXPECT_EQ(error.Parameter, parameter);
        }
    EXPECT_NO_THROW(CellGrid(9, 127, 1));
}

TEST(SwitcherSimulationSettings, LetNothingPassACellOver)
{
    for (float SwitcherSimulationValues::*speed :
         {&SwitcherSimulationValues::maxVelocity, &SwitcherSimulationValues::maxSlideVelocity,
          &SwitcherSimulationValues::lineblastVelocity,
          &SwitcherSimulationValues::lineblastVelocityVerticalBooster,
          &SwitcherSimulationValues::lineblastVelocityHorizontalBooster})
    {
        // Fresh values each round, so that one speed alone is too high.
        SwitcherSimulationValues values;
        values.*speed = 31;
        EXPECT_THROW(SwitcherSimulationSettings{values}, Engine::ArgumentError);
    }
}

TEST(SwitcherSimulationSettings, RefuseWhatNeverComesToRest)
{
    using Values = SwitcherSimulationValues;
    // Field is the name in the error, which need not be that of the member: gravityFactor is
    // reported as gravity, a negative delay as durations. For snapThreshold both ends, 0 and 1,
    // are refused.
    const struct
    {
        const char* Field;
        void (*Spoil)(Values& values);
    } cases[] = {{"simulationHz", [](Values& values) { values.simulationHz = 0; }},
                 {"gravity", [](Values& values) { values.gravityFactor = -1; }},
                 {"snapThreshold", [](Values& values) { values.snapThreshold = 0; }},
                 {"snapThreshold", [](Values& values) { values.snapThreshold = 1; }},
                 {"durations", [](Values& values) { values.colorbombDelayBetweenShoot = -0.1f; }}};
    for (const auto& [field, spoil] : cases)
        try
        {
            Values values;
            spoil(values);
            // Braces are needed: with parentheses this would declare a second variable called
            // values.
            SwitcherSimulationSettings{values};
            ADD_FAILURE() << field;
        }
        catch (const Engine::ArgumentError& error)
        {
            EXPECT_EQ(error.Parameter, field);
        }
}
