/*
 * Checks how the game announces the next feature: the count in ForeshadowManager, the bar at home
 * that shows it, and the ladder that opens from the bar. The tests set the player's level and then
 * ask the manager or touch the views. The bar and the manager are services of the page, while the
 * ladder is looked up in the stage.
 */
#include "levels/LevelRuntimeManager.h"
#include "world/screens/PagesOfHome.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowLadderView.h"
#include "world/unlocks/ForeshadowManager.h"

#include <optional>

namespace Vorsk::World
{

class Unlocks : public PagesOfHome
{
protected:
    // The manager takes no level but reads the current one, so it has to be set first. The result
    // is empty when no feature is left to announce.
    std::optional<ForeshadowData> Next(int level, bool delayOneLevel)
    {
        Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(level);
        return Get<ForeshadowManager>().CalculateCurrentFeature(delayOneLevel);
    }

    // Opens it by touching the bar, so the bar must be shown at this level.
    ForeshadowLadderView& OpenLadder(int level)
    {
        Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(level);
        Tap(*Get<ForeshadowBarView>().mainButton);
        return Game.Root->Stage().Root().GetInTree<ForeshadowLadderView>();
    }
};

TEST_F(Unlocks, CountTheLevelsToTheNextFeature)
{
    using enum Shared::FeatureId;
    // The numbers are the levels done and the levels needed. At 22 it is 2 of 5 and at 25 the
    // count starts again at 0 of 2, so this stretch runs from 20 to 25.
    EXPECT_EQ(Next(1, false), (ForeshadowData{0, 3, FirstRescue, false}));
    EXPECT_EQ(Next(22, false), (ForeshadowData{2, 5, CollectEvent, false}));
    EXPECT_EQ(Next(25, false), (ForeshadowData{0, 2, InGameBooster3, false}));
    // After a won level, as before it.
    EXPECT_EQ(Next(24, true), (ForeshadowData{3, 5, CollectEvent, false}));
    // With the delay the count stays one level behind: 24 gives 3 instead of 4, and 25 still gives
    // 4 of 5 for the old feature. The last value is true here because the level just reached opens
    // it.
    EXPECT_EQ(Next(25, true), (ForeshadowData{4, 5, CollectEvent, true}));
    // Two open at once.
    EXPECT_EQ(Next(5, true), (ForeshadowData{0, 1, NurtureEvent, true}));
    EXPECT_FALSE(Next(Game.Get<Shared::LevelRuntimeManager>().GetNumberOfLevels() + 1, false));
}

TEST_F(Unlocks, RunTheBarUpToItsEnd)
{
    auto& bar = Get<ForeshadowBarView>();
    bar.SetBarState(1, 5);
    EXPECT_EQ(bar.barLabel->Content, "1/5");
    // The target of 6 lies past the end of 5, and the label must stop at "5/5". Labels are noted
    // only when they change, so a skipped or repeated step would show in the list.
    const Engine::Task<> full = bar.AnimateBarState(6, 5);
    std::vector<std::string> seen;
    while (!full.IsDone())
    {
        Game.Step();
        if (seen.empty() || seen.back() != bar.barLabel->Content)
            seen.push_back(bar.barLabel->Content);
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"1/5", "2/5", "3/5", "4/5", "5/5"}));
}

// It may tell of a level only when he is at home.
TEST_F(Unlocks, FollowWhatTheServerKnows)
{
    auto& progression = Game.Get<Shared::ILevelProgressionManager>();
    progression.SetCurrentLevel(2);
    ASSERT_TRUE(Game.ComeHome());
    const auto& bar = Get<ForeshadowBarView>();
    EXPECT_FALSE(bar.Owner().IsActive());
    // No frame is stepped between the new level and the checks: the bar follows the change at
    // once.
    progression.SetCurrentLevel(22);
    EXPECT_TRUE(bar.Owner().IsActive());
    EXPECT_EQ(bar.barLabel->Content, "2/5");
    progression.SetCurrentLevel(24);
    EXPECT_EQ(bar.barLabel->Content, "4/5");
}

TEST_F(Unlocks, StandOnALadderThatOpensWhereThePlayerIs)
{
    ForeshadowLadderView& ladder = OpenLadder(13);
    ASSERT_TRUE(ladder.Owner().IsActive());
    EXPECT_EQ(ladder.foreshadowMedalText->Content, "13");
    ExpectOnAllScreens("ladder");

    // The height of the medal on opening is the measure. After scrolling to the top, the button
    // must bring it back to within 1 of it.
    const float medal = ladder.foreshadowMedalRect->Owner().WorldPosition().y;
    ladder.scrollRect->SetPosition({0, 1});
    Expect("ladder-top");
    Tap(*ladder.snapToMedalButtons[0]);
    EXPECT_NEAR(ladder.foreshadowMedalRect->Owner().WorldPosition().y, medal, 1);

    const auto steps = ladder.foreshadowItemsRect->Owner().Children().size();
    Tap(*ladder.closeButton, 1);
    EXPECT_TRUE(ladder.Owner().IsActive()) << "it fades";
    // Touched in the middle of the fade, the bar must open the ladder again and undo the fading,
    // hence the full alpha.
    Tap(*Get<ForeshadowBarView>().mainButton); // can be touched again
    EXPECT_EQ(ladder.Owner().Get<Engine::CanvasGroup>().Alpha, 1);
    Tap(*ladder.closeButton);
    EXPECT_FALSE(ladder.Owner().IsActive());
    // The same object is opened again. The number of steps must not have grown, as it would if
    // they were added on each opening.
    EXPECT_EQ(&OpenLadder(13), &ladder);
    EXPECT_TRUE(ladder.Owner().IsActive());
    EXPECT_EQ(ladder.foreshadowItemsRect->Owner().Children().size(), steps);
}

// A notch moves what stands at the top, and only that.
TEST_F(Unlocks, LeaveTheWayBackToThePlayerAboveTheBarOfTheSystem)
{
    const Engine::Object& back = OpenLadder(13).snapToMedalButtons[0]->Owner();
    Engine::Screen& screen = Game.Root->Stage().Screen;
    screen.Size = {1080, 2400};
    screen.SafeMin = {0, 60};
    screen.SafeMax = {1080, 2300};
    // Raised by hand after the size and both corners are set, so that listeners see them together.
    // Here the system keeps 60 at the bottom and 100 at the top.
    screen.Resized.Raise();
    EXPECT_GT(back.World().Point({0, back.Get<Engine::Rect>().LowerLeft().y, 0}).y, screen.SafeMin.y);
}

} // namespace Vorsk::World
