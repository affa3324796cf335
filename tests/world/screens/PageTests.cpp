/*
 * Opens the pages of home through the navigation bar and compares what is drawn with stored
 * pictures. The fixture adds two steps to PagesOfHome: one opens a page and checks it on three
 * screen sizes, the other loads home again and closes an offer if one has come up. Level, missions
 * and alerts are set through the game's services before the page that shows them is opened.
 */
#include "PagesOfHome.h"
#include "economy/shop/ShopController.h"
#include "economy/shop/ShopScreenView.h"
#include "events/WorldMissionManager.h"
#include "events/missions/WorldMissionView.h"
#include "people/AlertManager.h"
#include "world/screens/AlertScreenView.h"
#include "world/screens/MetaScreenLockedView.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

namespace Vorsk::World
{

class PagePictures : public PagesOfHome
{
protected:
    void ExpectPage(MetaScreenId id, const std::string& picture)
    {
        Tap(Button(id), 60);
        ExpectOnAllScreens(picture);
    }
    // Loads home again after a test has changed the level or the missions. The offer's button is
    // tapped only while it is live, so a home without an offer passes too.
    void ComeHomeWithoutOffer()
    {
        ASSERT_TRUE(Game.ComeHome());
        Game.Step(60); // until an offer has shown itself
        if (const auto& close = Game.Home().EndlessOffers.closeButton; close->IsLive())
            Tap(*close);
    }
};

TEST_F(PagePictures, StayClosedUntilThereIsSomethingBehind)
{
    ExpectPage(MetaScreenId::Missions, "missions-closed");
    const auto& closed = Get<MetaScreensView>().screens[1]->Owner().GetInTree<MetaScreenLockedView>();
    // Only one frame is stepped, so that the door is still moving when its animator is asked.
    Tap(*closed.door, 1);
    EXPECT_TRUE(closed.doorAnimator->IsPlaying());
    ExpectPage(MetaScreenId::Social, "friends-closed");
    ExpectPage(MetaScreenId::Alerts, "news-none");
}

TEST_F(PagePictures, OfferMissions)
{
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(50);
    Game.Get<WorldMissionManager>().Open();
    auto& missions = Game.Get<IMutableStorage<WorldMissionParticipation>>().Data();
    missions.weeklyCollected = 7;
    missions.missionData = {{.currentCollected = 30, .lastSeenValue = 30, .worldMissionIndex = 0},
                            {.currentCollected = 1200, .lastSeenValue = 1200, .worldMissionIndex = 5},
                            {.currentCollected = 5, .lastSeenValue = 5, .worldMissionIndex = 12}};
    ComeHomeWithoutOffer();
    auto& page = Get<WorldMissionView>();
    Tap(Button(MetaScreenId::Missions), 60);
    // These texts and the time of the claim animation are set after the page has opened, so that
    // the picture hangs neither on the clock nor on the frame.
    page.countdownText->SetText("05h12m");
    page.weeklyCountdown->SetText("3d 5h");
    for (const auto& row : page.missionViews)
        row->claimAnimation->SetTime(0.5f);
    ExpectOnAllScreens("missions");
    page.TriggerMissionInfoPopup();
    Game.Step(60);
    Expect("missions-info");
}

TEST_F(PagePictures, SellOnThePageOfTheShop)
{
    Tap(Button(MetaScreenId::Shop), 1);
    Game.Get<Shared::ShopController>().Start(false, false);
    ExpectPage(MetaScreenId::Shop, "shop");
    // Over a popup at home the shop is a popup too.
    Tap(Button(MetaScreenId::Home));
    Game.Get<Shared::ShopController>().Start(false, true);
    Game.Step(30);
    EXPECT_TRUE(Game.Get<Shared::ShopScreenPopupView>().Owner().IsActive());
}

TEST_F(PagePictures, NeverStandStill)
{
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(50);
    ComeHomeWithoutOffer();
    for (const MetaScreenId id : {MetaScreenId::Shop, MetaScreenId::Missions, MetaScreenId::Home,
                                  MetaScreenId::Social, MetaScreenId::Alerts})
    {
        Tap(Button(id), 60);
        // Two pictures of the same page, 60 frames apart, must differ somewhere; the number in the
        // message tells which page stood still.
        const auto before = Renderer.Screenshot(Game.Root->Stage());
        Game.Step(60);
        const auto now = Renderer.Screenshot(Game.Root->Stage());
        EXPECT_FALSE(std::ranges::equal(now->Pixels(), before->Pixels())) << static_cast<int>(id);
    }
}

TEST_F(PagePictures, TellNews)
{
    auto& alerts = Game.Get<Shared::AlertManager>();
    auto& profiles = Game.Get<Shared::IUserProfileManager>();
    const std::int64_t other = profiles.GetPlayerNemesisProfile(Shared::Online::PetType::Cat).id;
    // Types 12 down to 0 make 13 alerts. Even types carry the other profile as the second argument
    // and 0 as the third, odd types the other way round.
    for (int type = 12; type >= 0; --type)
        alerts.AddAlert(static_cast<Shared::AlertType>(type), type % 2 == 0 ? other : 0,
                        type % 2 == 0 ? 0 : other);
    alerts.AddAlert(static_cast<Shared::AlertType>(99), other, 0); // by a newer version
    ExpectPage(MetaScreenId::Alerts, "news");

    std::vector<std::string> said;
    for (const AlertItemView* row : Game.Root->Stage().Root().AllInTree<AlertItemView>())
        said.push_back(row->bodyText->Content);
    // Fourteen alerts went in, but the one of type 99 gets no row, which leaves 13.
    EXPECT_EQ(said.size(), 13u);

    // This is a reference, not a copy: it reads the label again after three hours and a return to
    // the page, and so needs the row to live on meanwhile.
    const std::string& age = Game.Root->Stage().Root().GetInTree<AlertItemView>().timeText->Content;
    Tap(Button(MetaScreenId::Home));
    Game.Clock.Advance(std::chrono::hours(3));
    Tap(Button(MetaScreenId::Alerts));
    EXPECT_EQ(age, "3 h ago");
}

} // namespace Vorsk::World
