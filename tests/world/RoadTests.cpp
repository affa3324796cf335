/*
 * Follows the play button from home into a level, along the ways that succeed and those that are
 * refused. The fixture runs a game whose content lacks level 30, and its helpers reach home's
 * services and read what a player could lose. The tests come home at a chosen level, tap play, and
 * check which popup appears, what has been paid, or whether the board takes a move afterwards.
 */
#include "app/ContentWithout.h"
#include "app/PlayerInLevel.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayPopupController.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/UpdateGamePopupView.h"

#include <memory>
#include <utility>

namespace Vorsk::Shared
{

// A base class, because bases are built in the order of their list: the folder has to exist before
// PlayerInLevel starts a game from it.
struct WithoutALevel
{
    ContentWithout Content{"levels/30.json"};
};

// The play button, whatever stands in its way.
class RoadIntoLevels : WithoutALevel, public PlayerInLevel
{
protected:
    RoadIntoLevels()
        : PlayerInLevel({.Content = Content.Folder(), .Seed = 11})
    {
    }

    template <class T>
    T& AtHome()
    {
        return Game.Home().Services.Get<T>();
    }
    // Lives and owned boosters. If the pair is the same before and after, the refusal has cost
    // nothing.
    std::pair<int, int> Stakes()
    {
        return {Game.Get<LifeManager>().Life(), Owned(Consumable::PreGameBooster1)};
    }
};

TEST_F(RoadIntoLevels, LeaveAPlayButtonThatWorksWhereverTheyEnd)
{
    struct Refusal
    {
        const char* Name;
        int Level;
        int Lives;
        // The button that closes the popup for this refusal. The table is filled once and keeps
        // references, so the same home has to stay open through all rounds.
        const ButtonView& WayOut;
    };
    const ButtonView& later = *View<PlayPopupView>().closeButton;
    // One more than this number is a level that doesn't exist yet.
    const int last = Game.Get<LevelRuntimeManager>().GetNumberOfLevels();
    const Refusal refusals[] = {
        {"the player's", Level, 4, later},
        {"the player's, of a pet level", 16, 4, later},
        {"no lives", Level, 0, *View<OutOfLivesView>().closeButton},
        {"a level that is missing", 30, 4, *AtHome<ErrorPopupView>().closeButton},
        {"no more levels", last + 1, 4, *AtHome<SoftUpdateGamePopupView>().closeButton}};
    for (const Refusal& refusal : refusals)
    {
        SCOPED_TRACE(refusal.Name);
        Own(Consumable::PreGameBooster1, 2);
        Game.Get<LifeManager>().SetLife(refusal.Lives);
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(refusal.Level);
        const auto before = Stakes();
        Game.Step(30);
        Game.Tap(Game.Home().Play);
        ASSERT_TRUE(Game.StepUntil([&] { return refusal.WayOut.IsLive(); }, 300));
        Game.Step(60); // until it has come in
        // The refusals that end in the play popup also choose a booster there, which has to be
        // given back when it closes.
        if (View<PlayPopupView>().IsShown())
            Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[0]);
        Tap(refusal.WayOut);
        EXPECT_TRUE(Game.StepUntilHome());
        EXPECT_EQ(Stakes(), before);

        // Back to an ordinary level with lives, where the play button must open its popup as if
        // nothing had been refused.
        Game.Get<LifeManager>().SetLife(4);
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(Level);
        OpenPlayPopup();
        EXPECT_FALSE(Game.Get<PlayPopupController>().Context().SaveLureTarget) << "that was another level's";
        Tap(*View<PlayPopupView>().closeButton);
        Game.Step(60);
    }
}

TEST_F(RoadIntoLevels, ShowTheirPosterFasterToWhoHasSeenEnough)
{
    constexpr int levelWithPoster = 16;
    const auto wait = [this](bool isHasty)
    {
        ComeHomeAt(levelWithPoster);
        Game.Tap(Game.Home().Play);
        Game.Step(30);
        if (isHasty)
            Game.Touch({270, 480}, {270, 480});
        int frames = 0;
        // The first half is true in each frame and is there for the count.
        EXPECT_TRUE(Game.StepUntil([&] { return ++frames > 0 && View<PlayPopupView>().IsShown(); }, 300));
        EXPECT_EQ(Game.Root->Stage().Clock.TimeScale, 1);
        return frames;
    };
    const int usual = wait(false);
    // If the usual wait is 101 frames, the hasty one may take 49 at most, as the division rounds
    // down.
    EXPECT_LT(wait(true), usual / 2);
}

// Which home's flows hold back until they are through.
TEST_F(RoadIntoLevels, LetTouchesIntoTheLevelWhateverHappensAtHome)
{
    // A move that costs one within a second proves that the touch has reached the board.
    const auto plays = [this]
    {
        WaitForBoard();
        const int moves = Board().Simulation().Moves().Amount();
        Move();
        return Game.StepUntil([&] { return Board().Simulation().Moves().Amount() < moves; }, 60);
    };
    for (const int level : {16, Level}) // with a poster, and without one
    {
        SCOPED_TRACE(level);
        ComeHomeAt(level);
        ASSERT_TRUE(Game.OpenLevel());
        EXPECT_TRUE(plays());
    }
    // Home is left after so many frames, at different points of its flows, and none of them may
    // leave the level locked.
    for (const int frames : {1, 30, 90, 200, 400})
    {
        SCOPED_TRACE(frames);
        Game.Get<Engine::TaskScope>().Start(
            Game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(
                GameToWorldContext{.Empty = false, .CompletedLevel = true})));
        ASSERT_TRUE(Game.StepUntilIn("World"));
        Game.Step(frames);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadGameAsync(nullptr));
        EXPECT_TRUE(plays());
    }
}

} // namespace Vorsk::Shared
