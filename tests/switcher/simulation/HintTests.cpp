/*
 * Checks when hints appear, which move they show and how they end. Boards are left alone for a
 * number of ticks, and the cells whose items are marked as hinting are then read as text. Timing
 * follows from twenty ticks a second, with the first hint at tick 82.
 */
#include "switcher/TestLevel.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

struct HintLevel : TestLevel
{
    using TestLevel::TestLevel;

    // The cells of the items that nudge or pulse.
    std::string Hinted() const
    {
        // Cells are listed by index, not by the order in which they began to move, so the text can
        // be compared directly.
        std::string cells;
        for (int index = 0; index < Level.Grid.CellCount(); ++index)
            if (const GridItem* item = Level.Grid.GetAtIndex(index).Item; item && item->IsHinting)
                cells += GridCoordinate::GetCoord(index, Level.Grid.Width()).ToString();
        return cells;
    }
};

constexpr const char* twoMoves = R"(
    G B G Y
    B R B G
    R Y R B )";

} // namespace

TEST(Hints, ComeAfterFourSecondsAndThenEveryTwo)
{
    HintLevel level("B R G\nR Y R");
    GridItem& piece = *level.Level.Grid.GetItem({1, 1});
    std::string shown;
    for (int tick = 1; tick <= 185; ++tick)
    {
        const bool wasHinting = piece.IsHinting;
        level.Tick();
        if (piece.IsHinting != wasHinting)
            shown += std::to_string(tick) + " ";
    }
    // A hint lasts 20 ticks, and the next begins 41 ticks after it ends. A third would start at
    // 204, after the loop.
    EXPECT_EQ(shown, "82 102 143 163 ");
    EXPECT_EQ(piece.Position, Engine::Vec2f(1, 1));
}

TEST(Hints, ShowTheMoveAndEndWithTheFirstTouch)
{
    // A tap that does nothing or a swipe into an obstacle only lets the wait begin again.
    for (const UserInputData& input :
         {UserInputData{UserInputType::Tap, {0, 0}, {}}, UserInputData{UserInputType::Swipe, {2, 0}, {3, 0}}})
    {
        HintLevel level("B R G x\nR Y R x");
        HintHandler& hints = level.Level.Simulation.Hints();
        level.Tick(90);
        EXPECT_EQ(level.Hinted(), "(1, 0)(1, 1)");
        // Two items move in the hint, but three are targeted: the red pieces that would form the
        // line.
        EXPECT_EQ(hints.FetchTargetedItems().size(), 3u);
        const GridItem& piece = *level.Level.Grid.GetItem({1, 1});
        // The piece leans down towards the cell it would be swapped into.
        EXPECT_LT(piece.Position.y, 1);
        EXPECT_NE(piece.ViewScale.x, 1);

        level.Level.Input.UserInputs = {input};
        level.Tick();
        EXPECT_EQ(level.Hinted(), "");
        EXPECT_EQ(piece.Position, Engine::Vec2f(1, 1));
        EXPECT_EQ(piece.ViewScale, Engine::Vec3f(1, 1, 1));
        EXPECT_TRUE(hints.ResetAfterFetch());
        // With the tick above this makes 80 quiet ticks. Two more reach 82, the same wait as at
        // the start.
        level.Tick(79);
        EXPECT_EQ(level.Hinted(), "");
        EXPECT_EQ(piece.PreviousPosition, piece.Position);
        level.Tick(2);
        EXPECT_EQ(level.Hinted(), "(1, 0)(1, 1)");
    }
}

TEST(Hints, OfPowerUpsComeBackAfterATouchThatDidNothing)
{
    HintLevel level("R # R # O # x");
    level.Level.Simulation.Shuffle().ShuffleEnabled = true;
    level.Settle();
    level.Level.Input.Tap({0, 0});
    level.Tick(85);
    EXPECT_EQ(level.Hinted(), "(4, 0)");
}

TEST(Hints, PreferMovesThatMakePowerUps)
{
    const struct
    {
        const char* Why;
        const char* Board;
        // In the first board, swapping (2, 2) and (2, 3) would line up three yellow pieces, but
        // that move must not appear.
        std::set<std::string> Moves;
    } cases[] = {
        {"a line of four before one of three", "G Y B Y\nR R Y R\nB G R G\nG B Y B", {"(2, 1)(2, 2)"}},
        {"power-ups only when nothing matches", "R B O G", {"(1, 0)(2, 0)", "(2, 0)(3, 0)"}},
    };
    for (const auto& [why, board, moves] : cases)
    {
        HintLevel level(board);
        std::set<std::string> shown;
        // Long enough for about nine hints, so that moves of equal worth all get their turn.
        for (int tick = 0; tick < 600; ++tick)
        {
            level.Tick();
            if (const std::string hinted = level.Hinted(); !hinted.empty())
                shown.insert(hinted);
        }
        EXPECT_EQ(shown, moves) << why;
    }
}

TEST(Hints, ShowAMoveIntoAnEmptyCell)
{
    HintLevel level("R R . R");
    level.Tick(90);
    // The empty cell has no item to nudge, so only the piece that would move into it is listed.
    EXPECT_EQ(level.Hinted(), "(3, 0)");
    level.Tick(60);
    EXPECT_EQ(level.Hinted(), "(3, 0)");
}

TEST(Hints, ChangeNothingOnTheBoard)
{
    HintLevel level(twoMoves);
    const std::string before = level.Picture();
    level.Tick(1000);
    EXPECT_EQ(level.Picture(), before);
    EXPECT_TRUE(level.Notes.empty());
}
