/*
 * Checks that a board without moves is shuffled so that it has one, that the shuffle booster works
 * on request and puts power-ups next to goals, and that boards that are won, lost or beyond help
 * stay as they are. A shuffle has two stages: the pieces change places on the grid at once, then
 * their views glide, and no input is taken until old views have been exchanged for new ones.
 * ShuffleLevel notes the signals of both stages, and the tests count these notes while they let
 * frames pass.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "switcher/TestLevel.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/PossibleMoves.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestLevel;
using Noted = TestLevel::Noted;

namespace
{

// Six pieces of each of four colours, 24 in all, set so that no swap makes a line.
constexpr const char* deadBoard = R"(
    G Y R B G Y
    R B G Y R B
    G Y R B G Y
    R B G Y R B )";

struct ShuffleLevel : TestLevel
{
    explicit ShuffleLevel(LevelData data)
        : TestLevel(std::move(data))
    {
        SwitcherSimulation& simulation = Level.Simulation;
        // Governs only the shuffle that comes by itself: the booster works with it off, as
        // WaitsUntilTheBoardRests shows.
        simulation.Shuffle().ShuffleEnabled = true;
        Note(simulation.CommittedShuffle, [] { return std::string("shuffled"); });
        Note(simulation.NoMorePossibleMoves, [] { return std::string("no moves"); });
        Note(simulation.ItemMoveTo,
             [](const GridItem&, GridCoordinate, int ms) { return "glides " + std::to_string(ms); });
        Note(simulation.ItemRemovedInstant, [](const GridItem&) { return std::string("old view"); });
        Note(simulation.ItemGenerated,
             [](GridCoordinate, const GridItem&) { return std::string("new view"); });
    }
    explicit ShuffleLevel(const char* picture)
        : ShuffleLevel(LevelFromPicture(picture))
    {
    }
};

// The same pieces, wherever they lie.
std::string Sorted(std::string picture)
{
    std::ranges::sort(picture);
    return picture;
}

} // namespace

TEST(Shuffle, GivesADeadBoardAMove)
{
    ShuffleLevel level(deadBoard);
    const std::string before = level.Picture();
    ASSERT_TRUE(FindPossibleSwaps(level.Level.Grid).empty());

    level.Settle();
    EXPECT_EQ(level.CountOf("shuffled"), 1);
    EXPECT_EQ(level.CountOf("glides 350"), 24);
    EXPECT_EQ(level.CountOf("new view"), 0);
    EXPECT_NE(level.Picture(), before);
    EXPECT_EQ(Sorted(level.Picture()), Sorted(before));
    const std::vector<MatchFound> moves = FindPossibleSwaps(level.Level.Grid);
    ASSERT_FALSE(moves.empty());

    // The views still glide, and the board takes no input.
    level.Level.Input.Swipe(moves[0].first, moves[0].second);
    for (int frame = 0; frame < 7; ++frame)
        level.Level.PlayFrame();
    EXPECT_EQ(level.CountOf("old view"), 0);
    EXPECT_TRUE(level.Level.Simulation.Shuffle().IsShuffling());
    // The eighth frame exchanges the 24 views at once and opens the board to input again.
    level.Level.PlayFrame();
    EXPECT_EQ(level.CountOf("old view"), 24);
    EXPECT_EQ(level.CountOf("new view"), 24);
    EXPECT_FALSE(level.Level.Simulation.Shuffle().IsShuffling());
    EXPECT_EQ(level.Level.Moves.Amount(), 20);

    // The same swipe as before, which then cost nothing. It still fits, because the exchange of
    // views leaves the grid as it was.
    level.Level.Input.Swipe(moves[0].first, moves[0].second);
    level.Settle();
    EXPECT_EQ(level.Level.Moves.Amount(), 19);
    EXPECT_EQ(level.CountOf("no moves"), 0);
}

TEST(Shuffle, AlwaysFindsAMoveAndKeepsThePieces)
{
    for (int seed = 1; seed <= 200; ++seed)
    {
        LevelData data = LevelFromPicture(R"(
            G Y R B! G Y # B G
            R B G Y R B G Y R
            G Y x B G Y R B G
            R B G Y R B G Y R )");
        data.Config->Seed = seed;
        ShuffleLevel level(std::move(data));
        const std::string before = level.Picture();
        // No tick passes between the shuffle and the picture. The board had no move before, so
        // finding one now shows that the grid changes within the call.
        level.Level.Simulation.Start(level.Level.Simulation.Shuffle().TriggerShuffle(false));
        const std::string after = level.Picture();
        EXPECT_FALSE(FindPossibleSwaps(level.Level.Grid).empty()) << after;
        EXPECT_EQ(Sorted(after), Sorted(before)) << after;
        // The letter before the ! is the marked piece. It, the box and the hole must keep their
        // places, while the other pieces are free to move.
        for (const std::size_t fixed : {before.find('!') - 1, before.find('x'), before.find('#')})
            EXPECT_EQ(after[fixed], before[fixed]) << after;
    }
}

// On boards of the game, which others play on.
TEST(Shuffle, GivesEveryBoardOfTheGameAMove)
{
    const int seeds = IsLongRun ? 60 : 1;
    int shuffles = 0;
    // Levels are numbered without gaps: the first number without a file ends the loop.
    for (int number = 1;
         const auto text = Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"); ++number)
    {
        const LevelData data = ReadLevel(*text);
        for (int seed = 1; seed <= seeds && !data.Config->ZandorMode; ++seed)
        {
            Engine::FrameClock clock;
            SwitcherLevel level(data, {}, clock, {.Seed = seed, .IsFullyHeadless = true});
            const auto shuffled = level.Simulation.CommittedShuffle.Connect(
                [&]
                {
                    ++shuffles;
                    const auto moves = FindPossibleSwaps(level.Grid);
                    // A move that sets off a power-up is not enough: there must be one that
                    // matches pieces.
                    EXPECT_TRUE(std::ranges::count(moves, MatchingType::Pieces, &MatchFound::mType) > 0)
                        << "level " << number << ", seed " << seed << Testing::Draw(level.Grid);
                });
            for (int move = 0; move < 15; ++move)
            {
                level.TickUntilIdle();
                // Shuffles even where there are moves, so that one game puts up to 15 boards to
                // the test.
                level.Simulation.Start(level.Simulation.Shuffle().TriggerShuffle(false));
                while (level.Simulation.Shuffle().IsChangingViews())
                    level.PlayFrame();
                level.TickUntilIdle();
                const auto moves = FindPossibleSwaps(level.Grid);
                if (moves.empty())
                    break;
                // Goes through the list as the game goes on: with 4 possible moves, move 7 takes
                // index 3.
                const MatchFound& chosen = moves[static_cast<std::size_t>(move) % moves.size()];
                level.Input.Swipe(chosen.first, chosen.second);
            }
        }
    }
    // Fails if hardly a level was found or shuffled, when the check in the handler would have had
    // little to look at.
    EXPECT_GT(shuffles, 5000 * seeds);
}

TEST(Shuffle, LeavesABoardAloneThatItCannotHelp)
{
    // The first board has only two pieces of each colour. The second has three reds, but holes
    // keep them from being swapped. The third has a power-up that can still be used, so the board
    // is not reported as out of moves and a hint comes up.
    const struct
    {
        const char* Why;
        const char* Board;
        int NoMoves;
        bool HintsPowerUps;
    } cases[] = {
        {"no colour has three pieces", "R B G Y\nB G Y R", 1, false},
        {"no room for a move", "R # R # R", 1, false},
        {"only a power-up is left", "R # R # R # O", 0, true},
    };
    for (const auto& [why, board, noMoves, hintsPowerUps] : cases)
    {
        ShuffleLevel level(board);
        level.Settle();
        EXPECT_EQ(level.Picture(), Picture(board)) << why;
        EXPECT_EQ(level.CountOf("shuffled"), 0) << why;
        EXPECT_EQ(level.CountOf("no moves"), noMoves) << why;
        level.Tick(85);
        EXPECT_EQ(!level.Level.Simulation.Hints().FetchTargetedItems().empty(), hintsPowerUps) << why;
    }
}

TEST(Shuffle, LeavesAWonBoardAlone)
{
    ShuffleLevel level(deadBoard);
    level.Level.Goals.CompleteLevel();
    level.Settle();
    EXPECT_EQ(level.CountOf("shuffled"), 0);
}

// Or a match that is ready by chance would win it behind the player's back.
TEST(Shuffle, LeavesALostBoardAloneUntilItIsPlayedOn)
{
    ShuffleLevel level(deadBoard);
    level.Level.Moves.SetAmount(0);
    level.Settle();
    EXPECT_EQ(level.CountOf("lost"), 1);
    EXPECT_EQ(level.CountOf("shuffled"), 0);
    // With new moves the game goes on, and the same dead board now gets the shuffle that was kept
    // from it.
    level.Level.Moves.SetAmount(5);
    level.Settle();
    EXPECT_EQ(level.CountOf("shuffled"), 1);
}

TEST(ShuffleBooster, PutsPowerUpsBesideGoals)
{
    for (int seed = 1; seed <= 20; ++seed)
    {
        LevelData data = LevelFromPicture(R"(
            G Y R B G Y R
            R B G Y R B G
            G Y R B G Y x
            O B G Y R B G )");
        data.Config->Seed = seed;
        // Makes the box a goal, so that the bomb has something to be placed beside.
        data.Config->Goals = {{GridItemType::Box, GridColor::AllColors, 1}};
        ShuffleLevel level(std::move(data));
        const std::string before = level.Picture();

        level.Level.Simulation.Boosters().TriggerInGameBoosterSequence(InGameBoosterTypes::Shuffle);
        for (int frame = 0; frame < 21; ++frame)
            level.Level.PlayFrame();
        EXPECT_EQ(level.CountOf("shuffled"), 0);
        level.Level.PlayFrame();
        EXPECT_EQ(level.CountOf("shuffled"), 1);
        EXPECT_EQ(Sorted(level.Picture()), Sorted(before));
        const CellGrid& grid = level.Level.Grid;
        // Rows count from the bottom, so the box lies at {6, 1} on the right edge and has just
        // these three neighbours.
        int besideTheBox = 0;
        for (const GridCoordinate cell : {GridCoordinate(5, 1), GridCoordinate(6, 0), GridCoordinate(6, 2)})
            besideTheBox += grid.GetItem(cell)->Type == GridItemType::Bomb;
        // Only a ready line that covers all three cells could push it away.
        EXPECT_EQ(besideTheBox, 1) << level.Picture();

        // The ready lines go once the views are exchanged.
        const auto isMatch = [](const Noted& note) { return note.What.starts_with("match"); };
        EXPECT_TRUE(std::ranges::none_of(level.Notes, isMatch));
        for (int frame = 0; frame < 10; ++frame)
            level.Level.PlayFrame();
        EXPECT_TRUE(std::ranges::any_of(level.Notes, isMatch));
    }
}

TEST(ShuffleBooster, WaitsUntilTheBoardRests)
{
    ShuffleLevel level(Testing::Refill(LevelFromPicture(deadBoard)));
    SwitcherSimulation& simulation = level.Level.Simulation;
    // Or the dead board could be shuffled by itself, and the count below would not be the
    // booster's alone.
    simulation.Shuffle().ShuffleEnabled = false;
    const auto shuffled =
        simulation.CommittedShuffle.Connect([&level] { EXPECT_TRUE(IsAtRest(level.Level.Grid)); });
    simulation.Boosters().TriggerInGameBoosterSequence(InGameBoosterTypes::Shuffle);
    for (int frame = 0; frame < 60; ++frame)
    {
        // On a resting board the booster shuffles in the 22nd frame, as PutsPowerUpsBesideGoals
        // shows. Taking out the bottom row ahead of the 19th sets pieces falling just before that,
        // so it has to wait.
        if (frame == 18)
            for (int x = 0; x < 6; ++x)
                simulation.RemoveItemInstant({x, 0}, false);
        level.Level.PlayFrame();
    }
    EXPECT_EQ(level.CountOf("shuffled"), 1);
    level.Settle();
    EXPECT_EQ(level.Picture().find('.'), std::string::npos) << level.Picture();
}

TEST(ShuffleBooster, ShowsAPieceThatAMissileHasStruck)
{
    ShuffleLevel level(Testing::Refill(LevelFromPicture(deadBoard)));
    SwitcherSimulation& simulation = level.Level.Simulation;
    simulation.Boosters().TriggerInGameBoosterSequence(InGameBoosterTypes::Shuffle);
    while (!simulation.Shuffle().IsChangingViews())
        level.Level.PlayFrame();
    for (int frame = 0; frame < 6; ++frame)
        level.Level.PlayFrame();
    // Compared by address only, so it must be this very piece that gets a new view and not another
    // in its place.
    const GridItem* struck = level.Level.Grid.GetItem({0, 0});
    bool isShown = false;
    const auto shown = simulation.ItemGenerated.Connect([&](GridCoordinate, const GridItem& item)
                                                        { isShown |= &item == struck; });
    // The damage lands while the views still glide. The exchange must not pass over a piece
    // because it has been struck.
    simulation.AddProcessRequestInstant({0, 0}, nullptr, GridCoordinate(0, 0), GridItemOp::Damage, {});
    while (simulation.Shuffle().IsChangingViews())
        level.Level.PlayFrame();
    EXPECT_TRUE(isShown) << "it is still there";
}
