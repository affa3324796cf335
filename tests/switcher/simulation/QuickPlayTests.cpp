/*
 * Gives taps and swipes in quick succession, in the same tick or a few ticks into an effect, and
 * checks that power-ups already at work neither get stuck nor strike twice. Each test settles the
 * board afterwards and compares what is left with a picture or a count.
 */
#include "switcher/TestLevel.h"
#include "switcher/items/ColorBombGridItem.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

// What a quick player touches while power-ups are still at work.
using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestLevel;

TEST(QuickPlay, SwapsABombThatGoesOffAndMovesNothingElse)
{
    LevelData data = LevelFromPicture(". .\n. O\nO O");
    // Rows count from the bottom and this board is 2 wide, so cell 5 is {1, 2}, the upper right
    // corner: 2 * 2 + 1. It is drawn as ? below.
    data.Grid->Cells[5].Item = GridItemData{GridItemType::MusicBox, GridColor::None, {}};
    TestLevel level(std::move(data), SwitcherSimulationValues());
    level.Level.Input.Tap({0, 0});
    level.Tick(4);
    level.Level.Input.Swipe({1, 0}, {1, 1});
    level.Settle();
    EXPECT_EQ(level.Picture(), Picture(". ?\n. .\n. ."));
}

// Two colour bombs leave nothing, whatever is tapped until they are ready.
TEST(QuickPlay, TapsABombThatColorBombsHaveClaimed)
{
    // The swap costs one of 20 moves. A tap after 3 ticks still counts as a move and leaves 18;
    // after 10 ticks it costs nothing and 19 remain.
    const struct
    {
        const char* Rule;
        int TapAfter;
        int MovesLeft;
    } cases[] = {{"in the tick in which they meet", 3, 18}, {"while they spin", 10, 19}};
    for (const auto& [rule, tapAfter, movesLeft] : cases)
    {
        TestLevel level("C C s O s s s");
        level.Level.Input.Swipe({0, 0}, {1, 0});
        level.Tick(tapAfter);
        level.Level.Input.Tap({3, 0});
        level.Settle();
        EXPECT_EQ(level.Picture(), Picture(". . . . . . .")) << rule;
        EXPECT_EQ(level.Level.Moves.Amount(), movesLeft) << rule;
    }
}

TEST(QuickPlay, SwapsTwoBombsAndTwoColorBombsAtOnce)
{
    TestLevel level("C C s O O s s");
    level.Level.Input.Swipe({0, 0}, {1, 0});
    level.Level.Input.Swipe({3, 0}, {4, 0});
    level.Settle();
    EXPECT_EQ(level.Picture(), Picture(". . . . . . ."));
}

TEST(QuickPlay, TapsAPowerUpAndSwipesItAtOnce)
{
    TestLevel level("R O B");
    level.Level.Input.Tap({1, 0});
    level.Level.Input.Swipe({1, 0}, {0, 0});
    level.Settle();
    EXPECT_EQ(level.Picture(), Picture(". . ."));
}

TEST(QuickPlay, SendsTwoColorBombsAfterOneColour)
{
    TestLevel level(R"(
        C R B R G R
        R B R B R B
        C R G B R G )");
    std::vector<const GridItem*> shot;
    std::vector<Engine::Connection> connections;
    for (const int y : {0, 2})
        connections.push_back(
            dynamic_cast<ColorBombGridItem&>(*level.Level.Grid.GetItem({0, y}))
                .ShootEffect.Connect([&](GridItem& piece, float) { shot.push_back(&piece); }));
    // Red is the commonest colour here, with 8 pieces against 5 and 3, and the swipe aims the
    // second bomb at red as well, 5 ticks after the first was tapped.
    level.Level.Input.Tap({0, 2});
    level.Tick(5);
    level.Level.Input.Swipe({0, 0}, {1, 0});
    level.Settle();
    EXPECT_EQ(std::ranges::count(level.Picture(), 'R'), 0);
    // Sorting puts equal pointers side by side, where adjacent_find sees them.
    std::ranges::sort(shot);
    EXPECT_EQ(std::ranges::adjacent_find(shot), shot.end()) << "a piece was shot twice";
}
