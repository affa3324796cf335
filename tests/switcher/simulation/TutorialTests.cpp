#include "switcher/TestLevel.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

struct TutorialLevel : TestLevel
{
    explicit TutorialLevel(LevelData data)
        : TestLevel(std::move(data))
    {
        SwitcherSimulation& simulation = Level.Simulation;
        Note(simulation.TutorialSetupStep,
             [this] { return "show " + std::to_string(Level.Simulation.Tutorial().CurrentStep()); });
        Note(simulation.TutorialStepCompleted, [] { return std::string("step done"); });
    }

    void Swipe(GridCoordinate from, GridCoordinate to)
    {
        Level.Input.Swipe(from, to);
        Tick();
        Settle();
    }
};

LevelData WithSteps(const char* picture, std::vector<TutorialStep> steps, bool allowedToLose = true)
{
    LevelData data = LevelFromPicture(picture);
    data.TutorialConfig = TutorialConfig{allowedToLose, std::move(steps)};
    return data;
}

TutorialStep Step(int onMove, std::vector<GridCoordinate> matchingTiles,
                  TutorialMatchType allowed = TutorialMatchType::Match)
{
    TutorialStep step;
    step.OnMove = onMove;
    step.MatchingTiles = std::move(matchingTiles);
    step.ForcedMatchType = allowed;
    return step;
}

} // namespace

TEST(Tutorial, LeadsThroughAMatchAndATap)
{
    TutorialLevel level(WithSteps("G B Y G B\nY R G B Y\nR Y R O G",
                                  {Step(0, {{1, 0}, {1, 1}}), Step(1, {{3, 0}}, TutorialMatchType::Tap)}));
    level.Settle();
    EXPECT_EQ(level.CountOf("show 0"), 1);

    level.Swipe({3, 0}, {4, 0});
    level.Level.Input.Tap({3, 0});
    level.Tick();
    level.Settle();
    EXPECT_EQ(level.Level.Moves.Amount(), 20) << "another move than the one that is shown";
    level.Swipe({1, 1}, {1, 0});
    EXPECT_EQ(level.Level.Moves.Amount(), 19);
    EXPECT_EQ(level.CountOf("step done"), 1);
    EXPECT_GT(level.TickOf("show 1"), level.TickOf("step done"));

    level.Swipe({3, 0}, {4, 0});
    EXPECT_EQ(level.Level.Moves.Amount(), 19);
    level.Level.Input.Tap({3, 0});
    level.Tick();
    level.Settle();
    EXPECT_EQ(level.Level.Moves.Amount(), 18);
    EXPECT_EQ(level.CountOf("step done"), 2);
    EXPECT_FALSE(level.Level.Simulation.Tutorial().IsTutorialActive());
}

TEST(Tutorial, FindsAPowerUpWhereverItLies)
{
    TutorialLevel level(
        WithSteps("G B Y G B\nY R G B M\nR Y R O G", {Step(0, {{1, 0}}, TutorialMatchType::Tap)}));
    level.Settle();
    level.Level.Input.Tap({3, 0});
    level.Tick();
    level.Settle();
    EXPECT_EQ(level.Level.Moves.Amount(), 19) << level.Picture();
    EXPECT_FALSE(level.Level.Simulation.Tutorial().IsTutorialActive());
}

TEST(Tutorial, PassesOverWhatCannotBeDone)
{
    TutorialLevel level(WithSteps(
        "G B Y G B\nY R G B Y\nR Y R G G",
        {Step(0, {{0, 0}, {0, 1}}), Step(0, {{1, 0}}, TutorialMatchType::Tap), Step(0, {{1, 0}, {1, 1}})}));
    level.Settle();
    EXPECT_EQ(level.Level.Simulation.Tutorial().CurrentStep(), 2);
    level.Swipe({1, 1}, {1, 0});
    EXPECT_EQ(level.Level.Moves.Amount(), 19);
}

TEST(Tutorial, TakesTheTouchThatDismissesAStep)
{
    TutorialStep greeting;
    greeting.HideType = TutorialHideType::OnDiscard;
    TutorialLevel level(WithSteps("G B Y\nY R G\nR Y R", {greeting, Step(0, {{1, 0}, {1, 1}})}));
    level.Settle();
    level.Swipe({1, 1}, {1, 0});
    EXPECT_EQ(level.Level.Moves.Amount(), 20);
    EXPECT_EQ(level.TickOf("step done"), level.TickOf("show 1"));
    level.Swipe({1, 1}, {1, 0});
    EXPECT_EQ(level.Level.Moves.Amount(), 19);
}

TEST(Tutorial, AllowsWhatAStepShows)
{
    const GridCoordinate a(2, 3), b(3, 3), other(2, 4);
    using enum TutorialMatchType;
    const struct
    {
        const char* Rule;
        TutorialMatchType Allowed;
        UserInputData Input;
        bool IsValid;
    } cases[] = {
        {"the swipe", Match, {UserInputType::Swipe, a, b}, true},
        {"a swipe elsewhere", Match, {UserInputType::Swipe, a, other}, false},
        {"a tap instead of a swipe", Match, {UserInputType::Tap, a, {}}, false},
        {"the tap", Tap, {UserInputType::Tap, a, {}}, true},
        {"a tap elsewhere", Tap, {UserInputType::Tap, other, {}}, false},
        {"a tap elsewhere, whose second cell means nothing", Tap, {UserInputType::Tap, other, a}, false},
        {"a swipe instead of a tap", Tap, {UserInputType::Swipe, a, b}, false},
        {"either: a tap", Any, {UserInputType::Tap, b, {}}, true},
        {"either: the swipe", Any, {UserInputType::Swipe, b, a}, true},
        {"either: half a swipe", Any, {UserInputType::Swipe, a, other}, false},
    };
    TestLevel level("R B");
    for (const auto& [rule, allowed, input, isValid] : cases)
    {
        TutorialConfig config{true, {Step(0, {a, b}, allowed)}};
        const TutorialHandler now(config, level.Level.Grid, level.Level.Goals,
                                  level.Level.Simulation.IdleState(), nullptr);
        EXPECT_EQ(now.IsInputValid(input), isValid) << rule;
        config.TutorialSteps[0].OnMove = 2;
        const TutorialHandler later(config, level.Level.Grid, level.Level.Goals,
                                    level.Level.Simulation.IdleState(), nullptr);
        EXPECT_TRUE(later.IsInputValid(input)) << rule;
    }
}

TEST(Tutorial, KeepsAMoveWhereNobodyMayLose)
{
    LevelData data = WithSteps("B R G\nR B R\nG Y B", {Step(0, {{1, 1}, {1, 2}}), Step(1, {})}, false);
    data.Config->Moves = 1;
    TutorialLevel level(std::move(data));
    level.Note(level.Level.Simulation.MoveCountChanged, [](int moves, bool increased)
               { return "told " + std::to_string(moves) + (increased ? " more" : " less"); });
    level.Note(level.Level.Moves.MoveMade, [] { return std::string("turn of the pet"); });
    level.Settle();
    level.Swipe({1, 2}, {1, 1});
    EXPECT_EQ(level.CountOf("told 1 more"), 1);
    EXPECT_EQ(level.CountOf("told 0 less"), 0);
    EXPECT_EQ(level.CountOf("turn of the pet"), 1);
    EXPECT_GT(level.CountOf("show 1"), 0) << "one move made";
    EXPECT_EQ(level.CountOf("lost"), 0);
    EXPECT_EQ(level.Level.Moves.Amount(), 1);
}
