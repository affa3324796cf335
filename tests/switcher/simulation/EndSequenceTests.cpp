/*
 * Follows a level from the swipe that wins it to the report of the win. The level starts with that
 * swipe queued and notes what the simulation asks for, while two completions hold the sequence
 * back until a test completes them: first the preparation, then the celebration. Tests filter the
 * notes into a story and compare its order, its ticks and the number of wins, with and without
 * skipping.
 */
#include "switcher/TestLevel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

using namespace Vorsk::Switcher;
using testing::ElementsAre;
using testing::IsEmpty;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

// A level that the swipe wins. The game answers what the simulation asks of it when the test says so.
struct WonLevel : TestLevel
{
    explicit WonLevel(int moves, const char* picture = "G B Y G B\nY G B Y G\nB R G B Y\nR B R G B")
        : TestLevel(MakeData(moves, picture))
    {
        SwitcherSimulation& simulation = Level.Simulation;
        Note(simulation.TriggerGameWonMusic, [] { return std::string("music"); });
        Note(simulation.SwapGoalToGold, [] { return std::string("gold"); });
        Note(simulation.EndSequenceBoosterEffect, [](GridCoordinate) { return std::string("effect"); });
        _answers.push_back(simulation.LevelCompletedPre.Connect(
            [this](int left)
            {
                Notes.push_back({Level.Simulation.GetTick(), "pre " + std::to_string(left)});
                // The simulation waits on the returned task, so the sequence stands still here
                // until the test completes Prepared. Completing it beforehand works too, and then
                // there is no wait.
                return WaitFor(Prepared);
            }));
        _answers.push_back(simulation.TriggerCelebrationCallback.Connect(
            [this]
            {
                Notes.push_back({Level.Simulation.GetTick(), "celebration"});
                return WaitFor(Celebrated);
            }));
        // The red piece at (1, 1) drops between the two at (0, 0) and (2, 0). That clears three,
        // exactly the goal set in MakeData. The swipe is only queued here and is played with the
        // first ticks.
        Level.Input.Swipe({1, 1}, {1, 0});
    }

    static LevelData MakeData(int moves, const char* picture)
    {
        LevelData data = LevelFromPicture(picture);
        data.Config->Moves = moves;
        data.Config->Goals = {{GridItemType::Piece, GridColor::Red, 3}};
        return data;
    }

    // As a parameter, the reference is kept in the coroutine's own frame, so the wait doesn't
    // depend on the lambda that started it.
    static Engine::Task<> WaitFor(Engine::Completion<>& completion) { co_await completion; }

    // What belongs to the end, without what happens on the board.
    std::vector<std::string> Story() const
    {
        // Keeps notes by their first letters and in the order they came, so new notes about the
        // board don't disturb the comparisons.
        std::vector<std::string> story;
        for (const Noted& note : Notes)
            for (const char* part : {"pre", "celebration", "music", "gold", "effect", "moves", "won"})
                if (note.What.starts_with(part))
                    story.push_back(note.What);
        return story;
    }

    Engine::Completion<> Prepared;
    Engine::Completion<> Celebrated;

private:
    // Keeps the handlers connected for as long as the level lives.
    std::vector<Engine::Connection> _answers;
};

} // namespace

TEST(EndSequence, TurnsMovesIntoPowerUpsAndFiresThemAll)
{
    WonLevel level(4);
    level.Settle();
    EXPECT_THAT(level.Story(), ElementsAre("moves 3", "pre 3"));
    level.Prepared.Complete();
    level.Tick(3);
    // Measured just before the celebration ends, so the ticks below count from that moment.
    const int start = level.Level.Simulation.GetTick();
    level.Celebrated.Complete();
    level.Tick(200);
    // The swipe leaves 3 of 4 moves. Each of these gives one effect and lowers the count, and a
    // further "moves 0" comes just before the win.
    EXPECT_THAT(level.Story(),
                ElementsAre("moves 3", "pre 3", "celebration", "music", "gold", "effect", "moves 2", "effect",
                            "moves 1", "effect", "moves 0", "moves 0", "won"));

    std::vector<int> effects;
    std::vector<int> powerUps;
    for (const auto& [tick, what] : level.Notes)
    {
        if (what == "effect")
            effects.push_back(tick - start);
        if (what.starts_with("created Lineblast") || what.starts_with("created Bomb"))
            powerUps.push_back(tick - start);
    }
    EXPECT_THAT(effects, ElementsAre(2, 4, 6));
    // Each power-up appears ten ticks after its effect: 2 and 12, 4 and 14, 6 and 16.
    EXPECT_THAT(powerUps, ElementsAre(12, 14, 16));
    EXPECT_THAT(level.Level.Simulation.EndSequence().GetAllBoostersLeft(), IsEmpty());
}

TEST(EndSequence, ReportsTheWinOnce)
{
    WonLevel level(4);
    level.Prepared.Complete();
    level.Celebrated.Complete();
    level.Tick(250);
    ASSERT_EQ(level.CountOf("won"), 1);
    level.Level.Simulation.GlobalInput.Raise();
    level.Settle();
    // A new power-up on the finished board gives the simulation something to do, which must not
    // lead to a second win.
    level.Level.Simulation.CreateAndFetchItem({0, 0}, GridItemType::Bomb);
    level.Settle();
    level.Settle();
    EXPECT_EQ(level.CountOf("won"), 1);
}

// More than was asked for may still fly to a goal. The game lets it land when the end is reported.
TEST(EndSequence, IsNotWonAgainByWhatLandsAfterwards)
{
    WonLevel level(1);
    level.Prepared.Complete();
    SwitcherSimulation& simulation = level.Level.Simulation;
    // Counts the goal down from inside the report of the win, while the simulation is still busy
    // with it.
    const Engine::Connection landing = simulation.LevelCompletedPost.Connect(
        [&] { simulation.GetGoalsHandler().Decrement(GridItemType::Piece, GridColor::Red); });
    level.Settle();
    level.Settle();
    EXPECT_THAT(level.Story(), ElementsAre("moves 0", "pre 0", "moves 0", "won"));
}

TEST(EndSequence, CanBeSkippedOnceTheGameAllowsIt)
{
    WonLevel level(4);
    SwitcherSimulation& simulation = level.Level.Simulation;
    level.Settle();
    simulation.EndSequence().AllowSkip = true;
    simulation.GlobalInput.Raise();
    // Skipping is allowed, but the preparation is still open, so the input has no effect.
    EXPECT_EQ(level.CountOf("won"), 0) << "too early";

    level.Prepared.Complete();
    simulation.EndSequence().AllowSkip = false;
    simulation.GlobalInput.Raise();
    EXPECT_EQ(level.CountOf("won"), 0);
    simulation.EndSequence().AllowSkip = true;
    simulation.GlobalInput.Raise();
    // Both conditions hold now, and the win is reported within the input itself, without a tick.
    EXPECT_EQ(level.CountOf("won"), 1);

    level.Celebrated.Complete();
    level.Tick(100);
    // The three moves left are dropped at once: no music, no effects, and the count goes straight
    // to 0.
    EXPECT_THAT(level.Story(), ElementsAre("moves 3", "pre 3", "celebration", "won", "gold", "moves 0"));
}

// The game ends its celebration when it hears of the win.
TEST(EndSequence, PlaysNoMusicOnceItIsSkipped)
{
    WonLevel level(4);
    SwitcherSimulation& simulation = level.Level.Simulation;
    level.Settle();
    level.Prepared.Complete();
    // The celebration ends while the win is being reported, so the waiting sequence may go on in
    // the middle of the skip. It must still leave out the music.
    const Engine::Connection ended =
        simulation.LevelCompletedPost.Connect([&level] { level.Celebrated.Complete(); });
    simulation.EndSequence().AllowSkip = true;
    simulation.GlobalInput.Raise();
    level.Tick(100);
    EXPECT_THAT(level.Story(), ElementsAre("moves 3", "pre 3", "celebration", "won", "gold", "moves 0"));
}

TEST(EndSequence, IsShortWhenNothingIsLeft)
{
    WonLevel level(1);
    level.Settle();
    EXPECT_THAT(level.Story(), ElementsAre("moves 0", "pre 0"));
    EXPECT_TRUE(level.Level.Simulation.EndSequence().IsLevelCompleting());
    // With no moves left there is nothing to celebrate. The level is completing, yet the long
    // sequence never starts.
    EXPECT_FALSE(level.Level.Simulation.IsEndSequenceRunning());
    level.Prepared.Complete();
    // The win follows at once when the preparation is done, without a tick or a celebration.
    EXPECT_THAT(level.Story(), ElementsAre("moves 0", "pre 0", "moves 0", "won"));
}

// Half of the pieces at most turn into power-ups.
TEST(EndSequence, StopsWhenPiecesRunOut)
{
    WonLevel level(31, "# R # #\nR B R G\n# Y # B\nB G # Y");
    level.Prepared.Complete();
    level.Celebrated.Complete();
    // The swipe queued by the constructor belongs to the default picture. Here the red piece at
    // (1, 3) has to come down between the two in row 2.
    level.Level.Input.UserInputs.clear();
    level.Level.Input.Swipe({1, 3}, {1, 2});
    level.Tick(250);
    EXPECT_EQ(level.CountOf("effect"), 4) << level.Picture();
    // The swipe leaves 30 moves, and four effects bring them to 26. The rest find no piece to
    // turn.
    EXPECT_EQ(level.CountOf("moves 26"), 1);
    EXPECT_EQ(level.CountOf("moves 25"), 0);
    EXPECT_EQ(level.CountOf("won"), 1);
}
