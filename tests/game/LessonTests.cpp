/*
 * Plays levels that carry tutorial steps and checks that the steps can be done as told, cost a
 * move just when they end on a match, and leave no lesson running. Follow turns a step into a
 * swipe, a tap or a direct call to the tutorial, and the first test walks the numbered level files
 * with it. The later tests open fixed levels to look at single rules: what shakes, which touches
 * near the hand count, and what a booster breaks. They rely on the cells of those levels, so a
 * change to the level files can fail them.
 */
#include "game/GameTest.h"
#include "game/hud/GameScreenView.h"
#include "switcher/board/LevelData.h"

#include <functional>
#include <string>
#include <utility>

namespace Vorsk::Game::Testing
{

using Switcher::GridCoordinate;
using Switcher::TutorialHideType;
using Switcher::TutorialMatchType;
using Switcher::TutorialStep;

// What the levels teach. Their boards are left to chance, but for what a step needs.
class Lessons : public GameTest
{
protected:
    // Does with a finger what the step asks for.
    void Follow(const TutorialStep& step)
    {
        // The order of the branches matters: tiles are indexed only after the empty list has been
        // ruled out, and a Match needs two of them where a tap needs one. Steps that fit none of
        // the touches are cleared by a call to the tutorial.
        if (step.HideType == TutorialHideType::OnDiscard)
            Tap({4, 4});
        else if (step.HideType == TutorialHideType::OnBoosterClick)
            Simulation().Tutorial().InGameBoosterStepClear(true);
        else if (step.MatchingTiles.empty())
            Simulation().Tutorial().InGameBoosterStepClear(true);
        else if (step.ForcedMatchType == TutorialMatchType::Match)
            Swipe(step.MatchingTiles[0], step.MatchingTiles[1]);
        else if (step.HideType == TutorialHideType::OnMatch)
            Tap(step.MatchingTiles[0]);
        else
            Simulation().Tutorial().InGameBoosterStepClear(true);
        // The caller compares the moves left before and after, so the board has to play out first.
        Settle();
    }
};

TEST_F(Lessons, CanBeFollowedByWhatTheySay)
{
    int taught = 0;
    const auto read = [](int number)
    { return Engine::ReadFile(Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json")); };
    // The walk ends at the first number without a file, so a gap in the numbering would hide the
    // levels behind it.
    for (int number = 1; const auto text = read(number); ++number)
    {
        if (text->find("\"TutorialSteps\"") == std::string::npos)
            continue;
        Switcher::LevelData level = Switcher::ReadLevel(*text);
        ++taught;
        if (level.Config->ZandorMode)
            continue;
        SCOPED_TRACE("level " + std::to_string(number));
        // A copy, because level is moved into Open below while the loop still goes through the
        // steps.
        const auto steps = level.TutorialConfig->TutorialSteps;
        // A level that names TutorialSteps must have at least one, since front() needs it.
        EXPECT_NE(steps.front().HighlightType, Switcher::TutorialHighlightType::NoHighlights)
            << "what can't be touched looks as if it could";
        Open(std::move(level));
        Step(30);
        for (const TutorialStep& step : steps)
        {
            const int moves = Simulation().Moves().Amount();
            // Such a tap needs a power-up on its tile by now. A failure here leaves the whole
            // test, so the levels after it go unchecked.
            if (step.HideType == TutorialHideType::OnMatch && step.ForcedMatchType == TutorialMatchType::Tap)
                ASSERT_TRUE(Simulation().Grid().GetItem(step.MatchingTiles[0])->IsPowerUp());
            Follow(step);
            // The bool counts as 0 or 1: a step that ends on a match takes exactly one move, say
            // from 20 to 19, and any other step takes none.
            EXPECT_EQ(moves - Simulation().Moves().Amount(), step.HideType == TutorialHideType::OnMatch);
        }
        EXPECT_FALSE(Simulation().Tutorial().IsTutorialActive());
    }
    // Without this the test would pass with nothing checked if no file were found or the key had
    // another name. Levels skipped for ZandorMode are counted too.
    EXPECT_GT(taught, 30);
}

TEST_F(Lessons, ShakeWhatTheyHold)
{
    Open(Switcher::ReadLevel(*Engine::ReadFile(Engine::ContentFolder() / "levels/2.json")));
    Step(30);
    // A view shakes by an offset from its own place, so any local position but zero counts. The
    // cell must hold an item.
    const auto isShaking = [this](GridCoordinate cell)
    {
        const GridItemView* view = Board().Views.GetGridItemView(*Simulation().Grid().GetItem(cell));
        return view->ViewTransform->LocalPosition != Engine::Vec3f();
    };
    // The piece that was touched shakes and its neighbour does not; 60 frames later it has to lie
    // still again.
    Swipe({1, 4}, {2, 4});
    Step(3);
    EXPECT_TRUE(isShaking({1, 4}));
    EXPECT_FALSE(isShaking({2, 4}));
    Step(60);
    EXPECT_FALSE(isShaking({1, 4}));

    // Also what is asked for, while the board still moves.
    constexpr GridCoordinate powerUp(4, 0);
    Swipe({4, 1}, powerUp);
    const auto isThere = [&]
    {
        const Switcher::GridItem* item = Simulation().Grid().GetItem(powerUp);
        return item && item->IsPowerUp();
    };
    // Goes frame by frame instead of settling, since a settled board would no longer show the
    // case: the power-up has to be caught while other pieces still move.
    for (int frame = 0; frame < 60 && !isThere(); ++frame)
        Step();
    // Both parts are needed. An idle grid here would turn the tap below into an ordinary one.
    ASSERT_TRUE(isThere() && !Simulation().IdleState().IsGridIdle());
    Tap(powerUp);
    Step(3);
    EXPECT_TRUE(isShaking(powerUp));
}

TEST_F(Lessons, TakeAPressOnTheHandForTheTapThatItShows)
{
    constexpr GridCoordinate powerUp(4, 0);
    // Opens the level anew for each touch and makes the power-up first. The moves are read after
    // that swipe, so a lower count at the end comes from the touch alone.
    const auto isSetOffBy = [&](const std::function<void()>& touch)
    {
        Open(Switcher::ReadLevel(*Engine::ReadFile(Engine::ContentFolder() / "levels/2.json")));
        Step(30);
        Swipe({4, 1}, powerUp);
        Settle();
        const int moves = Simulation().Moves().Amount();
        touch();
        Settle();
        return Simulation().Moves().Amount() < moves;
    };
    EXPECT_TRUE(isSetOffBy([this] { Tap({5, -1}); })) << "the hand, below the board";
    EXPECT_TRUE(isSetOffBy([this] { Swipe({4, 0}, {4, 1}); })) << "a finger that slips";
    // The counterpart: a tap far from the hand must not set the power-up off.
    EXPECT_FALSE(isSetOffBy([this] { Tap({1, 4}); }));

    Open(Switcher::ReadLevel(*Engine::ReadFile(Engine::ContentFolder() / "levels/7.json")));
    Step(30);
    // The first step and the choice of the booster are done by direct calls, which leaves the tap
    // beside the box as the one touch under test.
    Simulation().Tutorial().InGameBoosterStepClear(true);
    Simulation().Boosters().InGameBoosterActivated(Switcher::InGameBoosterTypes::Whack);
    Tap({5, 2});
    Settle();
    EXPECT_FALSE(Simulation().Tutorial().IsTutorialActive()) << "the hand beside the box for the hammer";
}

TEST_F(Lessons, BreakEveryCrateThatTheirBoosterHits)
{
    using Switcher::InGameBoosterTypes;
    constexpr std::pair<int, InGameBoosterTypes> lessons[] = {{7, InGameBoosterTypes::Whack},
                                                              {18, InGameBoosterTypes::Horizontal},
                                                              {27, InGameBoosterTypes::Vertical}};
    for (const auto& [number, booster] : lessons)
    {
        SCOPED_TRACE(number);
        const std::string file = std::to_string(number) + ".json";
        Open(Switcher::ReadLevel(*Engine::ReadFile(Engine::ContentFolder() / "levels" / file)));
        Step(30);
        Simulation().Tutorial().InGameBoosterStepClear(true);
        // Read after the first step is cleared, because the tile to aim at belongs to the step
        // that is current then.
        const GridCoordinate aim = Simulation().Tutorial().CurrentTutorialStep().MatchingTiles.front();
        const auto countCrates = [&]
        {
            const Switcher::CellGrid& grid = Simulation().Grid();
            int crates = 0;
            // Counts the cells that the booster reaches. With the aim at {3, 4}, Whack leaves just
            // that cell, Horizontal the whole row y = 4, and Vertical the whole column x = 3.
            for (int x = 0; x < grid.Width(); ++x)
                for (int y = 0; y < grid.Height(); ++y)
                    if ((x == aim.X || booster == InGameBoosterTypes::Horizontal) &&
                        (y == aim.Y || booster == InGameBoosterTypes::Vertical))
                        if (const Switcher::GridItem* item = grid.GetItem({x, y}))
                            crates += item->Type == Switcher::GridItemType::Box;
            return crates;
        };
        // Crates must stand there before, or the zero at the end would prove nothing.
        EXPECT_GT(countCrates(), 0);
        Simulation().Boosters().InGameBoosterActivated(booster);
        Tap(aim);
        Settle();
        EXPECT_EQ(countCrates(), 0);
    }
}

TEST_F(Lessons, TakeADragOfTheHandForTheSwipeThatItShows)
{
    // The swipe counts as taken when it ends the tutorial, so the level is opened anew for each
    // try.
    const auto isSwapped = [&](GridCoordinate from, GridCoordinate to)
    {
        Open(Switcher::ReadLevel(*Engine::ReadFile(Engine::ContentFolder() / "levels/10.json")));
        Step(30);
        Swipe(from, to);
        Settle();
        return !Simulation().Tutorial().IsTutorialActive();
    };
    // The cases differ by one thing each: the first goes left from {5, 2}, the second starts there
    // but goes down, and the third goes left but starts two cells further right.
    EXPECT_TRUE(isSwapped({5, 2}, {4, 2})) << "the hand, on its way to the left";
    EXPECT_FALSE(isSwapped({5, 2}, {5, 1}));
    EXPECT_FALSE(isSwapped({7, 2}, {6, 2}));
}

} // namespace Vorsk::Game::Testing
