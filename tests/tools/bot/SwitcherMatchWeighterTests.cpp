/*
 * Checks the number the weigher gives to a move, and that GameRunRound picks the move with the
 * highest one. Boards are drawn as text with the top row first, while cells count from (0, 0) at
 * the lower left. Most tests build a board with BoxLevel, describe a move with redRow, Tap or
 * Merge, and compare its weight, written as the sum of its parts.
 */
#include "switcher/TestLevel.h"
#include "switcher/items/FireworkGridItem.h"
#include "tools/bot/BotScore.h"
#include "tools/bot/MainBotLogic.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <gtest/gtest.h>

#include <string_view>
#include <vector>

using namespace Vorsk::Switcher;
using Vorsk::Bot::GameRunRound;
using Vorsk::Bot::SwitcherMatchWeighter;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

constexpr GridColor red = GridColor::Red;
constexpr GridColor none = GridColor::None;

LevelData BoxLevel(std::string_view picture, int boxesWanted)
{
    // Boxes become the only goal. How many are wanted matters, because the last one needed weighs
    // far more than the others.
    LevelData data = LevelFromPicture(picture);
    data.Config->Goals = {{GridItemType::Box, none, boxesWanted}};
    return data;
}

int Weigh(TestLevel& level, const MatchFound& match)
{
    // A new weigher is made for each call, so changes to the board between two calls are seen.
    return SwitcherMatchWeighter(level.Level.Simulation).GetWeightOfMatch(match);
}

MatchFound Tap(GridCoordinate cell)
{
    // A tap is a move whose two cells are the same.
    return {cell, cell, GridItemType::None, {}, MatchingType::Booster, none};
}

MatchFound Merge(GridCoordinate first, GridCoordinate second)
{
    // Unlike a tap it names two cells, and the second one is also listed as matched.
    return {first, second, GridItemType::None, {second}, MatchingType::Booster, none};
}

// Three red pieces in the bottom row, the left one moved there.
const MatchFound redRow{{0, 1}, {0, 0}, GridItemType::None, {{1, 0}, {2, 0}}, MatchingType::Pieces, red};

} // namespace

TEST(SwitcherMatchWeighter, WeighsWhatAMatchHits)
{
    const struct
    {
        // Hitting a box gives 50, breaking it 15 more, a matching colour 10, and the last box
        // wanted 99999. So the last plain box weighs 100064, but one with Health2 outlives the hit
        // and stays at 50 although just one is wanted.
        const char* What;
        GridItemData Item;
        int Wanted;
        int Weight;
    } cases[] = {
        {"a box", {GridItemType::Box, none, GridItemConfig::Default}, 2, 50 + 15},
        {"the last box", {GridItemType::Box, none, GridItemConfig::Default}, 1, 50 + 15 + 99999},
        {"a box that stays", {GridItemType::Box, none, GridItemConfig::Health2}, 1, 50},
        {"a box of its colour", {GridItemType::Box, red, GridItemConfig::Default}, 2, 50 + 10 + 15},
        {"a box of another colour", {GridItemType::Box, GridColor::Blue, GridItemConfig::Default}, 1, 0},
        {"a stone", {GridItemType::Stone, none, GridItemConfig::Default}, 1, 0},
        {"a piece", {GridItemType::Piece, GridColor::Blue, GridItemConfig::Default}, 1, 0},
    };
    for (const auto& [what, item, wanted, weight] : cases)
    {
        LevelData data = BoxLevel("R G Y\n. R R", wanted);
        // The cell (1, 1) is number 1 + 3 = 4 and lies right above the middle of the red row, so
        // the match hits it from below.
        data.Grid->Cells[GridCoordinate(1, 1).GetIndex(3)].Item = item;
        TestLevel level(std::move(data));
        EXPECT_EQ(Weigh(level, redRow), weight) << what;
    }
}

TEST(SwitcherMatchWeighter, LeavesAColourOfAFireworkThatIsSpent)
{
    TestLevel level("G p p\nR p p\n. R R");
    auto& firework = level.Get<FireworkGridItem>({1, 1});
    EXPECT_GT(Weigh(level, redRow), 0);
    // With each part red, the match has no other colour left to hit. Using up that colour then has
    // to bring the weight down to 0.
    for (const GridCoordinate part : firework.Children)
        level.Get<FireworkGridItem>(part).Color = red;
    EXPECT_GT(Weigh(level, redRow), 0);
    firework.ColorHealth[0] = 0;
    EXPECT_EQ(Weigh(level, redRow), 0);
}

TEST(SwitcherMatchWeighter, WeighsWhatAPowerUpHits)
{
    const struct
    {
        const char* What;
        const char* Picture;
        MatchFound Move;
        int Weight;
    } cases[] = {
        {"higher boxes weigh more", "x x\n. .\n. .\n| .", Tap({0, 0}), 50 + 1 + 15},
        {"a stone in a line", "s - R", Tap({1, 0}), 50 + 15},
        {"a cross on sand", "R~ R~ R~\nR~ M~ R~\nR~ R~ R~", Tap({1, 1}), 5 * 35},
        {"nothing pins a cuckoo but the piece", "c\nR\n-", Tap({0, 0}), 15},
        {"two colour bombs", "C C R", Merge({0, 0}, {1, 0}), 5000},
        {"two missiles", "M M R", Merge({0, 0}, {1, 0}), 140},
        {"a missile with a bomb", "M O R", Merge({0, 0}, {1, 0}), 800},
        {"a missile beside a piece", "M B R", {{0, 0}, {1, 0}, {}, {}, MatchingType::Booster, none}, 50},
    };
    for (const auto& [what, picture, move, weight] : cases)
    {
        // A thousand boxes are wanted, far more than any picture holds, so the bonus for the last
        // one never comes in. The cross on sand, for one, is five cells at 35 each, 175.
        TestLevel level(BoxLevel(picture, 1000));
        EXPECT_EQ(Weigh(level, move), weight) << what;
    }
    TestLevel level(BoxLevel("M M R", 1000));
    // With four moves left the same merge weighs 50 more, 190 in place of 140.
    level.Level.Moves.SetAmount(4);
    EXPECT_EQ(Weigh(level, Merge({0, 0}, {1, 0})), 190) << "with few moves left";
}

TEST(MainBotLogic, PlaysTheHeaviestMove)
{
    using enum UserInputType;
    const struct
    {
        const char* Rule;
        const char* Picture;
        UserInputData Move;
    } cases[] = {
        {"the swap that breaks more boxes", "R x G x x B\nG R R B B G", {Swipe, {5, 1}, {5, 0}}},
        {"a tap when nothing can be swapped", "# M #", {Tap, {1, 0}, {1, 0}}},
        {"of a swap and a tap that are worth the same, the swap", "O Y", {Swipe, {0, 0}, {1, 0}}},
    };
    // In the first board, moving the red piece at the left down makes a row under one box. Moving
    // the blue one at the right down makes a row under two, so that swap has to win.
    for (const auto& [rule, picture, move] : cases)
    {
        TestLevel level(BoxLevel(picture, 1000));
        EXPECT_EQ(GameRunRound(level.Level.Simulation, SwitcherMatchWeighter(level.Level.Simulation)), move)
            << rule;
    }
    // Four different pieces in one row can't be matched, and there is nothing to tap, so no move
    // comes back.
    TestLevel stuck("R Y G B");
    EXPECT_EQ(GameRunRound(stuck.Level.Simulation, SwitcherMatchWeighter(stuck.Level.Simulation)),
              std::nullopt);
}
