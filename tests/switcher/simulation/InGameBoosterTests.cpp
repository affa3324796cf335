/*
 * Arms a booster, taps a cell and checks whether it strikes, is given back or keeps waiting.
 * Arming triggers the booster and plays the frames it needs before it takes input. The tap is then
 * queued and played in the next frame. Signals become notes, and the story keeps those about
 * boosters in order. Further tests cover timing, blocked moves and the tutorial.
 */
#include "switcher/TestLevel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

using namespace Vorsk::Switcher;
using testing::ElementsAre;
using testing::IsEmpty;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

struct BoosterLevel : TestLevel
{
    // Slow values are the default here. The strike test passes plain ones instead.
    explicit BoosterLevel(LevelData data, const SwitcherSimulationValues& values = Testing::slowValues)
        : TestLevel(std::move(data), values)
    {
        SwitcherSimulation& simulation = Level.Simulation;
        Note(simulation.InGameBoosterStarted, [](InGameBoosterTypes type, GridCoordinate at)
             { return "booster starts " + NameOf(type) + at.ToString(); });
        Note(simulation.InGameBoosterUsed, [](GridCoordinate at, InGameBoosterTypes type)
             { return "booster used " + NameOf(type) + at.ToString(); });
        Note(simulation.InGameBoosterRefund,
             [](InGameBoosterTypes type) { return "booster returned " + NameOf(type); });
        Note(simulation.ItemGenerated, [](GridCoordinate at, const GridItem& item)
             { return "outside " + TestLevel::NameOf(item) + at.ToString(); });
    }
    explicit BoosterLevel(const char* picture)
        : BoosterLevel(LevelFromPicture(picture))
    {
    }

    static std::string NameOf(InGameBoosterTypes type) { return std::string(Engine::EnumName(type)); }

    void Arm(InGameBoosterTypes type)
    {
        // The booster doesn't wait for a tap at once. Four frames bring it there, and a test that
        // taps sooner would meet it unprepared.
        Level.Simulation.Boosters().TriggerInGameBoosterSequence(type);
        Play(4);
        // ASSERT_TRUE leaves only this helper. The calling test goes on, but is marked as failed.
        ASSERT_TRUE(Level.Simulation.Boosters().WaitingForInGameBoosterInput());
    }
    void Tap(GridCoordinate at)
    {
        Level.Input.Tap(at);
        Play(1);
    }
    void Play(int frames)
    {
        // Plays frames and not bare ticks, since input and boosters are followed as in the running
        // game.
        for (int frame = 0; frame < frames; ++frame)
            Level.PlayFrame();
    }

    std::vector<std::string> Story() const
    {
        std::vector<std::string> story;
        // Drops the word "booster" and its space, eight characters, so "booster used Whack(1, 1)"
        // becomes "used Whack(1, 1)".
        for (const Noted& note : Notes)
            if (note.What.starts_with("booster"))
                story.push_back(note.What.substr(8));
        return story;
    }
};

} // namespace

TEST(InGameBoosters, StrikeWhereThePlayerTaps)
{
    const struct
    {
        InGameBoosterTypes Type;
        const char* Starts;
        const char* Used;
        // Items drawn as s don't fall, so the gaps show exactly which cells were struck.
        const char* After;
    } cases[] = {
        {InGameBoosterTypes::Whack, "starts Whack(1, 1)", "used Whack(1, 1)", "s s s s\ns . s s\ns s s s"},
        {InGameBoosterTypes::Horizontal, "starts Horizontal(-1, 1)", "used Horizontal(1, 1)",
         "s s s s\n. . . .\ns s s s"},
        {InGameBoosterTypes::Vertical, "starts Vertical(1, -1)", "used Vertical(1, 1)",
         "s . s s\ns . s s\ns . s s"},
    };
    for (const auto& [type, starts, used, after] : cases)
    {
        BoosterLevel level(LevelFromPicture("s s s s\ns s s s\ns s s s"), SwitcherSimulationValues());
        level.Arm(type);
        // A swipe while the booster waits must neither move a piece nor use the booster up. The
        // count of 20 moves at the end proves that none was spent.
        level.Level.Input.Swipe({0, 0}, {1, 0});
        level.Tap({1, 1});
        // A line booster starts beside the board, at x = -1 for a row and y = -1 for a column, but
        // is reported as used at the tapped cell.
        EXPECT_THAT(level.Story(), ElementsAre(starts, used));
        // Neither a second cell nor a place outside the board may strike again or give the spent
        // booster back.
        level.Tap({3, 2});
        level.Tap({-1, 5});
        level.Play(60);
        EXPECT_EQ(level.Picture(), Picture(after));
        EXPECT_EQ(level.Story().size(), 2u) << "one tap, one booster";
        EXPECT_EQ(level.Level.Moves.Amount(), 20);
    }
}

TEST(InGameBoosters, KeepTheirTimes)
{
    for (const auto& [type, item, ticks] :
         {std::tuple(InGameBoosterTypes::Horizontal, "LineblastHorizontal(-1, 0)", 13),
          std::tuple(InGameBoosterTypes::Vertical, "LineblastVertical(0, -1)", 10)})
    {
        BoosterLevel level("s s");
        level.Arm(type);
        level.Tap({0, 0});
        // Read after the frame that played the tap, so the delays count from there: 13 ticks for
        // the row and 10 for the column.
        const int tap = level.Level.TickCount();
        const InGameBoosterHandle& boosters = level.Level.Simulation.Boosters();
        level.Play(ticks);
        EXPECT_EQ(level.TickOf(std::string("outside ") + item), tap + ticks);
        // The board takes input again a second later.
        level.Play(18);
        // While the booster still takes the input, the board doesn't. The change comes between 18
        // and 20 frames after the line blast appears.
        EXPECT_TRUE(boosters.TakesInput());
        level.Play(2);
        EXPECT_FALSE(boosters.TakesInput());
    }
}

TEST(InGameBoosters, LetNobodyMoveMeanwhile)
{
    // Covers every frame from the trigger to the moment when the booster waits for its tap, with
    // the swipe coming 0 to 4 frames in.
    for (int frames = 0; frames < 5; ++frames)
    {
        BoosterLevel level("R B R\nB R B");
        level.Level.Simulation.Boosters().TriggerInGameBoosterSequence(InGameBoosterTypes::Whack);
        level.Play(frames);
        // This swipe would line up three pieces in both rows, so an unchanged move count means
        // that it was refused.
        level.Level.Input.Swipe({1, 0}, {1, 1});
        level.Play(60);
        EXPECT_EQ(level.Level.Moves.Amount(), 20) << "after " << frames << " frames";
        EXPECT_TRUE(level.Level.Simulation.Boosters().WaitingForInGameBoosterInput());
    }
}

TEST(InGameBoosters, AreGivenBackOnce)
{
    // A hole in the board, a cell just beside it and one far away are treated alike.
    for (const GridCoordinate beside : {GridCoordinate(2, 0), GridCoordinate(-1, 0), GridCoordinate(5, 5)})
    {
        BoosterLevel level("s s #");
        level.Arm(InGameBoosterTypes::Whack);
        level.Tap(beside);
        EXPECT_THAT(level.Story(), ElementsAre("returned Whack"));
        EXPECT_FALSE(level.Level.Simulation.Boosters().TakesInput());
        // The booster is already returned, so a second tap must not return another.
        level.Tap(beside);
        EXPECT_EQ(level.Story().size(), 1u);
    }
}

TEST(InGameBoosters, AreGivenBackWhereTheyWouldStrikeNothing)
{
    const struct
    {
        const char* Picture;
        InGameBoosterTypes Type;
        // A whack needs something it can strike in the tapped cell: a bare c doesn't count, but c~
        // does. A line needs just one item anywhere in its row or column, so the tapped cell
        // itself may be empty.
        const char* Story;
    } cases[] = {{"s . s\ns s s", InGameBoosterTypes::Whack, "returned Whack"},
                 {"s c s\ns s s", InGameBoosterTypes::Whack, "returned Whack"},
                 {"s c~ s\ns s s", InGameBoosterTypes::Whack, "used Whack(1, 1)"},
                 {". . .\ns s s", InGameBoosterTypes::Horizontal, "returned Horizontal"},
                 {". . s\ns s s", InGameBoosterTypes::Horizontal, "used Horizontal(1, 1)"},
                 {"s . s\ns . s", InGameBoosterTypes::Vertical, "returned Vertical"},
                 {"s . s\ns s s", InGameBoosterTypes::Vertical, "used Vertical(1, 1)"}};
    for (const auto& [picture, type, story] : cases)
    {
        BoosterLevel level(picture);
        level.Arm(type);
        level.Tap({1, 1});
        // Just the last entry is compared, because a booster that is used notes its start first.
        EXPECT_EQ(level.Story().back(), story) << picture;
    }

    LevelData data = LevelFromPicture("s s s\ns s s");
    // Index 4 in a grid three wide is (1, 1), the cell that is tapped.
    data.Grid->Cells[4].Item->Type = GridItemType::LockObstacleKey;
    BoosterLevel level(std::move(data));
    level.Arm(InGameBoosterTypes::Whack);
    level.Tap({1, 1});
    EXPECT_THAT(level.Story(), ElementsAre("returned Whack"));
}

TEST(InGameBoosters, FollowTheTutorial)
{
    LevelData data = LevelFromPicture("s s #");
    TutorialStep step;
    // Only this cell is allowed while the step is shown.
    step.MatchingTiles = {{1, 0}};
    step.HideType = TutorialHideType::OnBoosterUse;
    data.TutorialConfig->TutorialSteps = {step};
    BoosterLevel level(std::move(data));
    level.Arm(InGameBoosterTypes::Whack);
    level.Tap({0, 0});
    // A hole and a place outside would normally give the booster back. During the step they are
    // ignored, and the booster keeps waiting.
    level.Tap({2, 0});
    level.Tap({-1, 0});
    EXPECT_THAT(level.Story(), IsEmpty()) << "neither used nor given back";
    level.Tap({1, 0});
    EXPECT_THAT(level.Story(), ElementsAre("starts Whack(1, 0)", "used Whack(1, 0)"));
    // The step hides when a booster is used, and as it is the last one the tutorial ends with it.
    EXPECT_FALSE(level.Level.Simulation.Tutorial().IsTutorialActive());
}
