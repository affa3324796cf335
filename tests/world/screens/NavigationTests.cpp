/*
 * Moves between the pages of the home screen and checks which are active, which button is lit and
 * who is told. Taps on the navigation bar and direct calls of NavigateTo both take 32 frames here,
 * during which several pages can be active; afterwards only the target is. The later tests send
 * hasty random taps, and change the size of the screen to see that page, camera and bars follow.
 */
#include "PagesOfHome.h"
#include "people/SaveLureManager.h"
#include "people/social/GroltToasterView.h"

#include <random>
#include <vector>

namespace Vorsk::World
{

class Navigation : public PagesOfHome
{
protected:
    std::vector<MetaScreenId> ActivePages()
    {
        std::vector<MetaScreenId> active;
        const auto& pages = Get<MetaScreensView>().screens;
        // The index is cast to the id, so the pages must be stored in the order of the enum. The
        // result is in that order too, whichever way the player moves.
        for (std::size_t page = 0; page < pages.size(); ++page)
            if (pages[page]->Owner().IsActive())
                active.push_back(static_cast<MetaScreenId>(page));
        return active;
    }
};

using enum MetaScreenId;
using Pages = std::vector<MetaScreenId>;

TEST_F(Navigation, ShowsThePagesItPassesAndThenOnlyTheOneItWasSentTo)
{
    Pages finished;
    const auto arrived = Get<MetaNavigationController>().OnNavigationFinished.Connect(
        [&](MetaScreenId id) { finished.push_back(id); });
    EXPECT_EQ(ActivePages(), Pages{Home});
    Tap(Button(Shop), 1);
    // Missions lies between the two and is active as well while it is passed. The extra
    // parentheses keep the commas in the braces from splitting the macro's arguments.
    EXPECT_EQ(ActivePages(), (Pages{Shop, Missions, Home}));
    EXPECT_EQ(Get<NavBarView>().ActiveButton(), Shop);
    Tap(Get<PlayButtonView>(), 0);
    EXPECT_FALSE(Game.Get<PlayPopupView>().IsShown()) << "The player has left it.";
    Game.Step(32);
    EXPECT_EQ(ActivePages(), Pages{Shop});
    EXPECT_EQ(finished, Pages{Shop});
    // A tap on the button of the current page is no journey, so no second arrival is reported.
    Tap(Button(Shop));
    EXPECT_EQ(finished, Pages{Shop});
}

TEST_F(Navigation, LeavesAtHomeWhoHasLuredThePet)
{
    Game.Get<SaveLureManager>().SetPetLured(
        Game.Get<IUserProfileManager>().GetPlayerNemesisProfile(Online::PetType::Cat));
    // The lure is set in the running game, and the player comes home again so that the toaster is
    // seen from the start.
    ASSERT_TRUE(Game.ComeHome());
    const auto isSeen = [this] { return Get<GroltToasterView>().Owner().IsActive(); };
    EXPECT_TRUE(isSeen());
    Tap(*Get<GroltToasterView>().buttonView);
    Tap(Button(Shop));
    EXPECT_FALSE(isSeen());
    Tap(Button(Home));
    EXPECT_TRUE(isSeen());
    EXPECT_FALSE(Get<GroltToasterView>().groltText->Owner().IsActive()) << "he has said it long ago";
}

TEST_F(Navigation, LeadsThePlayerQuietly)
{
    auto& navigation = Get<MetaNavigationController>();
    int finished = 0;
    const auto arrived = navigation.OnNavigationFinished.Connect([&](MetaScreenId) { ++finished; });
    const Engine::Task<> there = navigation.NavigateTo(Social);
    EXPECT_FALSE(there.IsDone());
    Game.Step(10);
    // Joins the journey already under way instead of starting it over: 10 + 22 frames are the
    // usual 32, and both tasks are done by then.
    const Engine::Task<> joined = navigation.NavigateTo(Social);
    Game.Step(22);
    EXPECT_TRUE(there.IsDone() && joined.IsDone());
    EXPECT_EQ(ActivePages(), Pages{Social});
    EXPECT_TRUE(navigation.NavigateTo(Social).IsDone());
    // Unlike a tap on a button, NavigateTo doesn't raise OnNavigationFinished, not even for the
    // player's own page.
    EXPECT_EQ(finished, 0);
}

TEST_F(Navigation, LightsTheButtonOfTheOnlyPageAfterHastyTaps)
{
    std::mt19937 random(5);
    // Both ends are included, so upTo(4) can give each of the five pages and upTo(12) from 0 to 12
    // frames, fewer than a journey takes. Most taps thus fall into an unfinished one.
    const auto upTo = [&](int end) { return std::uniform_int_distribution(0, end)(random); };
    for (int round = 0; round < 100; ++round)
    {
        for (int tap = 0; tap < 100; ++tap)
            Tap(Button(static_cast<MetaScreenId>(upTo(4))), upTo(12));
        Game.Step(32);
        ASSERT_EQ(ActivePages(), Pages{Get<NavBarView>().ActiveButton()});
        ASSERT_EQ(Get<MetaNavigationController>().CurrentScreenId(), Get<NavBarView>().ActiveButton());
        // Taking the first entry is sound because the assertion above has stopped the test unless
        // exactly one page is active.
        const auto* page = Get<MetaScreensView>().screens[static_cast<std::size_t>(ActivePages()[0])].Get();
        ASSERT_NEAR(page->Owner().WorldPosition().x, 540, 0.01f);
    }
}

TEST_F(Navigation, StaysOnItsPageWhenTheScreenTurns)
{
    Tap(Button(Alerts));
    SetScreen({960, 540});
    const auto& page = Get<MetaScreensView>().screens[4]->Owner().Get<Engine::Rect>();
    // Half of 960 by 540, the middle of the turned screen, where the page must stay.
    const Engine::Vec2f middle = Engine::Canvas::FromScreen(Game.Root->Stage().Screen, {480, 270});
    EXPECT_NEAR(page.Owner().WorldPosition().x, middle.x, 0.1f);
    const auto& camera = Get<Engine::Camera>();
    // Size times aspect is half the width of the view, and twice that is one page. Alerts has
    // index 4 and Home 2, hence two pages to the side.
    EXPECT_NEAR(camera.Owner().WorldPosition().x, 2 * 2 * camera.Size * camera.Aspect(), 0.01f);
}

// Also while another program has the focus, when no frame passes.
TEST_F(Navigation, FitsAScreenThatIsUnfolded)
{
    Engine::Screen& screen = Game.Root->Stage().Screen;
    const Engine::Object& bar = Get<NavBarView>().Owner();
    const Engine::Object& top = Get<MetaTopAreaView>().Owner();
    const Engine::Object& coins = Game.Get<CoinCounterView>().Owner(); // over popups, also in levels
    const float barBefore = bar.LocalPosition.y;
    const float topBefore = top.LocalPosition.y;
    const float coinsBefore = coins.LocalPosition.y;
    // Covers 20 pixels at the bottom and 40 at the top, since SafeMax.y is 920. At two canvas
    // units a pixel the bar rises by 40 and the top area and coins sink by 80. The second pass
    // with 0 must give back the first positions, so offsets may not add up.
    for (const float covered : {20.0f, 0.0f})
    {
        screen.Size = {1080, 960};
        screen.SafeMin = {0, covered};
        screen.SafeMax = {1080, 960 - 2 * covered};
        // No step follows, so everything has to be laid out within this signal.
        screen.Resized.Raise();
        EXPECT_FLOAT_EQ(bar.LocalPosition.y, barBefore + 2 * covered);
        EXPECT_FLOAT_EQ(top.LocalPosition.y, topBefore - 4 * covered);
        EXPECT_FLOAT_EQ(coins.LocalPosition.y, coinsBefore - 4 * covered);
        EXPECT_FLOAT_EQ(Get<Engine::Camera>().Size, 9.6f);
    }
}

} // namespace Vorsk::World
