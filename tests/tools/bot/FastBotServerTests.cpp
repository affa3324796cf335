/*
 * Plays bots on the game's own levels and checks that the outcome doesn't depend on the number of
 * threads and that hasty play breaks no rule. Both server tests take their levels from ReadLevels,
 * whose path is relative, so they have to run from the folder that holds the content. The other
 * tests cover the helpers around the server: the search for leftovers on a settled board, the
 * record of recent moves, and the statistics as text.
 */
#include "LongRun.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "switcher/TestLevel.h"
#include "tools/bot/BoardRecorder.h"
#include "tools/bot/FastBotServer.h"
#include "tools/bot/SettledBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

using namespace Vorsk::Bot;
using namespace Vorsk::Switcher;

namespace
{

// Every seventh of the game's levels: switcher-bot plays them all.
std::vector<LevelData> ReadLevels()
{
    std::vector<LevelData> levels;
    // Reads levels 1, 8, 15 and so on until a number has no file, which ends the loop. Levels the
    // server can't play are passed over without ending it.
    for (int number = 1;
         const auto text = Engine::ReadFile("content/levels/" + std::to_string(number) + ".json");
         number += 7)
        if (LevelData level = ReadLevel(*text); FastBotServer::CanPlay(level))
            levels.push_back(std::move(level));
    return levels;
}

} // namespace

TEST(FastBotServer, PlaysTheSameGamesOnAnyNumberOfThreads)
{
    const FastBotServer server(ReadLevels());
    const BotBatchResult alone = server.MultiThreadRun({.GamesPerLevel = 5, .FirstSeed = 100, .Threads = 1});
    const BotBatchResult together =
        server.MultiThreadRun({.GamesPerLevel = 5, .FirstSeed = 100, .Threads = 8});
    EXPECT_EQ(alone, together);
    // Without enough levels the loop below would check little or nothing and still pass.
    ASSERT_GE(alone.Levels.size(), 50u);
    for (const BotStats& level : alone.Levels)
        EXPECT_EQ(level.WinStats + level.LoseStats, 5);
}

TEST(SettledBoard, ShowsWhatIsLeftUndone)
{
    Testing::TestLevel level("R B G\nB R G~");
    EXPECT_EQ(FindFaultOfSettledBoard(level.Level.Grid), "");
    // Row 0 is the bottom one, so this marks the last piece of the second line. Nothing ticks
    // afterwards, so the mark stays and has to be reported.
    level.Level.Grid.SetStateOnItem(*level.Level.Grid.Get(2, 0)->Item, GridItemState::MarkedForRemoval);
    EXPECT_EQ(FindFaultOfSettledBoard(level.Level.Grid), "Piece at (2, 0) stays in state 4");
}

TEST(BoardRecorder, TellsWhatMovedLast)
{
    Testing::TestLevel level("R\n.\nB");
    BoardRecorder recorder(level.Level.Grid);
    // The red piece has one empty cell beneath it and falls from (0, 2) to (0, 1). Twenty ticks
    // cover both the start and the end of that fall.
    for (int tick = 0; tick < 20; ++tick)
    {
        level.Tick();
        recorder.NoteTick();
    }
    EXPECT_THAT(recorder.Tell(), testing::HasSubstr("(0, 1) ItemNewCellFound Piece : Red"));
    EXPECT_THAT(recorder.Tell(), testing::HasSubstr("(0, 1) ItemFallingReset Piece : Red"));
}

TEST(BotStats, ReportsAveragesAlsoOfNothing)
{
    // With no games each average would divide by zero: attempts per success become endless, and
    // the others are shown as 0.
    EXPECT_EQ(BotStats().PrintStats(), "Win: 0\nLose: 0\nShuffle: 0\n"
                                       "-------------------------------\n"
                                       "Attempts per success: ∞\nShuffle per round: 0\n"
                                       "Avg Moves left on Win: 0\nAvg Goals left on Lose: 0\n"
                                       "-------------------------------\n"
                                       "Failed Runs: 0\n");
    // Four wins and six losses make ten games: 10 / 4 attempts per success, 5 / 10 shuffles per
    // round, 10 / 4 moves left on a win and 9 / 6 goals left on a loss.
    EXPECT_EQ((BotStats{3, 4, 6, 5, 10, 9}.PrintStats()),
              "Win: 4\nLose: 6\nShuffle: 5\n"
              "-------------------------------\n"
              "Attempts per success: 2.5\nShuffle per round: 0.5\n"
              "Avg Moves left on Win: 2.5\nAvg Goals left on Lose: 1.5\n"
              "-------------------------------\n"
              "Failed Runs: 3\n");
}

TEST(BotStats, KeepsItsNumbersInAFile)
{
    const BotStats stats{1, 2, 3, 4, 5, 6};
    EXPECT_EQ(stats.Serialize(), "1\n2\n3\n4\n5\n6");
    BotStats loaded;
    // Too few lines are ignored and a word in place of a number throws, and both leave the old
    // values untouched. A seventh line does no harm.
    loaded.Load("1\n2\n3\n4\n5");
    EXPECT_EQ(loaded, BotStats()) << "a line is missing";
    EXPECT_THROW(loaded.Load("1\n2\n3\n4\n5\nsix"), Engine::ArgumentError);
    EXPECT_EQ(loaded, BotStats());
    loaded.Load(stats.Serialize() + "\n7");
    EXPECT_EQ(loaded, stats);
}

TEST(HastyGames, BreakNoRule)
{
    const FastBotServer server(ReadLevels());
    const BotBatchResult result = server.MultiThreadRun(
        {.GamesPerLevel = IsLongRun ? 1'700 : 3, .Threads = IsLongRun ? 4 : 2, .IsHasty = true});
    for (const std::string& game : result.BrokenGames)
        ADD_FAILURE() << game;
}
