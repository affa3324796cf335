/*
 * Plays the missions page with taps and checks that claims pay their coins, weekly points and
 * chests exactly once. ComeHome saves a record with three known missions, brings the player home
 * and notes his coins, from which Paid counts, so it has to run before Paid is used. Payment is
 * read from the inventory and the record, and the show from the views, because the money is there
 * at the tap and the pictures follow frames later. Kills, scene changes, midnight and a new screen
 * size come in between, and nothing may get lost.
 */
#include "app/PlayerAtHome.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "engine/base/Json.h"
#include "events/WorldMissionManager.h"
#include "events/missions/WorldMissionView.h"
#include "people/PlayerTutorialData.h"
#include "ui/views/ChestContentTab.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenLockedView.h"
#include "world/screens/NavBarView.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;

namespace
{

// Somebody whose missions all bring coins.
class Missions : public PlayerAtHome
{
protected:
    WorldMissionParticipation& Record()
    {
        // Asks the game each time instead of keeping a reference, so it also gives the current
        // record after a restart.
        return Game.Get<IMutableStorage<WorldMissionParticipation>>().Data();
    }
    // 250 coins, 100 and 250.
    void ComeHome(std::int32_t weeklyPoints, std::int32_t ofFirst = 5)
    {
        // Open comes first, and then just the points and the missions are replaced: the rest of
        // the record, such as missionEndDate, stays as Open left it. By default all three missions
        // can be claimed; 4 for ofFirst leaves the first one short of its goal of 5.
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(50);
        Game.Get<WorldMissionManager>().Open();
        Record().weeklyCollected = weeklyPoints;
        Record().missionData = {{.currentCollected = ofFirst, .lastSeenValue = 1, .worldMissionIndex = 12},
                                {.currentCollected = 800, .worldMissionIndex = 9},
                                {.currentCollected = 3, .worldMissionIndex = 1}};
        // Saved before the player comes home, so that home shows these missions and not those that
        // Open has drawn.
        Game.Get<IMutableStorage<WorldMissionParticipation>>().Save();
        ComeHomeAt(50);
        _coins = Owned(Consumable::Coin);
    }
    void OpenPage()
    {
        const auto opened =
            Game.Home().Services.Get<MetaNavigationController>().NavigateTo(MetaScreenId::Missions);
        // On failure this leaves OpenPage and not the test that called it; the test runs on with a
        // failure noted.
        ASSERT_TRUE(Game.StepUntil([&] { return opened.IsDone(); }));
    }
    void OpenPageAndWait()
    {
        OpenPage();
        Game.Step(120); // until all can be claimed
    }

    WorldMissionView& Page() { return Game.Home().Services.Get<WorldMissionView>(); }
    std::int32_t Paid() { return Owned(Consumable::Coin) - _coins; }
    bool ShowsChest() { return Game.Home().Services.Get<RewardPanelView>().Owner().IsActive(); }

private:
    std::int32_t _coins = 0;
};

} // namespace

TEST_F(Missions, FillWhenThePlayerComes)
{
    ComeHome(0, 4);
    const MissionView& first = Page().GetMissionView(0);
    // The bar waits at lastSeenValue, which is 1, though 4 are collected. It fills up when the
    // page is open.
    EXPECT_EQ(first.barText->Content, "1/5");
    EXPECT_TRUE(Game.Home().Services.Get<NavBarView>().missionPositiveBubble->IsActive());
    OpenPage();
    // Noted on opening, ahead of the 120 frames in which the bar fills.
    EXPECT_EQ(Record().missionData[0].lastSeenValue, 4);
    Game.Step(120);
    EXPECT_EQ(first.barText->Content, "4/5");
    EXPECT_FLOAT_EQ(first.barSlider->Value, 0.8f);
    EXPECT_FALSE(first.claimOverlay->IsActive());
    EXPECT_TRUE(Page().GetMissionView(1).claimOverlay->IsActive());
    EXPECT_FALSE(Game.Home().Services.Get<NavBarView>().missionPositiveBubble->IsActive());
}

TEST_F(Missions, PayOnceWithTheirPoint)
{
    ComeHome(3);
    OpenPageAndWait();
    const auto claim = [this](std::size_t index)
    {
        // The place is taken once, so the second touch lands there even if the button has gone by
        // then. With the event raised by hand that makes three claims, of which one may count.
        const Engine::Vec2f place = Game.PixelOf(*Page().GetMissionView(index).claimButton);
        Game.Touch(place, place);
        Game.Touch(place, place);
        Page().ClaimPressed.Raise(index);
    };
    claim(0);
    // Checked before the 300 frames of the show: the payment doesn't wait for the flying rewards.
    EXPECT_EQ(Paid(), 250);
    EXPECT_EQ(Record().weeklyCollected, 4);
    Game.Step(300);
    EXPECT_TRUE(Page().GetMissionView(0).fullyDoneImage->IsActive());
    EXPECT_EQ(Page().weeklyFooter->Content, "4/20");
    EXPECT_EQ(Game.Home().Coins.GetLastSetAmount(), Owned(Consumable::Coin));
    EXPECT_FALSE(ShowsChest());

    const std::int32_t hammers = Owned(Consumable::InGameBooster1);
    claim(1);
    // 250 and 100 coins. The second point makes five, where the first chest lies; it brings a
    // booster but no coins.
    EXPECT_EQ(Paid(), 350);
    EXPECT_EQ(Owned(Consumable::InGameBooster1), hammers + 1) << "the first chest of the week";
    EXPECT_TRUE(Game.StepUntil([this] { return ShowsChest(); }, 600));
    EXPECT_EQ(Page().weeklyFooter->Content, "5/20");

    // The game now has to go by what was stored: both claims and the fifth point must have been
    // saved, which leaves the last mission alone to claim.
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_EQ(Record().weeklyCollected, 5);
    EXPECT_EQ(Game.Get<WorldMissionManager>().ClaimableMissions(), std::vector<std::size_t>{2});
    EXPECT_TRUE(Page().GetMissionView(1).fullyDoneImage->IsActiveSelf());
}

TEST_F(Missions, PayTheSameAllAtOnce)
{
    ComeHome(10);
    OpenPageAndWait();
    const std::int32_t gloves = Owned(Consumable::InGameBooster2);
    const Engine::Vec2f all = Game.PixelOf(*Page().claimAllButton);
    Game.Touch(all, all);
    Game.Touch(all, all);
    // 250, 100 and 250 coins, paid once for two touches. The points go from 10 to 13 and pass a
    // chest on the way.
    EXPECT_EQ(Paid(), 600);
    EXPECT_EQ(Record().weeklyCollected, 13);
    EXPECT_EQ(Owned(Consumable::InGameBooster2), gloves + 1);
    Game.Step(40); // until the rewards pause on their way
    const auto height = [this](std::size_t index)
    { return Game.PixelOf(*Page().GetMissionView(index).rewardItemView).y; };
    // While they pause, the rewards must lie more than 50 pixels apart in height, in the order of
    // their missions.
    EXPECT_GT(height(0), height(1) + 50) << "one covers the other";
    EXPECT_GT(height(1), height(2) + 50) << "one covers the other";
    EXPECT_TRUE(Game.StepUntil([this] { return ShowsChest(); }, 600));
    EXPECT_FALSE(Page().footerAnimation->Owner().IsActiveSelf()) << "its room is for the missions now";

    // The first mission is at 4 of 5 and the second is claimed below, so just the third remains.
    ComeHome(10, 4);
    Record().missionData[1].isClaimed = true;
    OpenPageAndWait();
    EXPECT_FALSE(Page().claimAllButton->IsLive()) << "for a single one";
}

// The popup of the next level opens before the chest does.
TEST_F(Missions, ShowTheWeeksChestAlsoToWhoHasGoneOnPlaying)
{
    // Four points and the one from the first mission make five, enough for a chest.
    ComeHome(4);
    OpenPageAndWait();
    Game.Tap(*Page().GetMissionView(0).claimButton);
    // Leaves the page before the chest has had time to open.
    Game.Home().Services.Get<MetaNavigationController>().NativeNavigate(int(MetaScreenId::Home));
    Game.Step(40);
    OpenPlayPopup();
    Game.Step(300);
    EXPECT_FALSE(ShowsChest()) << "behind the popup";
    Tap(*View<PlayPopupView>().playButtonView);
    ASSERT_TRUE(Game.StepUntilIn("Game"));
    // Home again after the level: the chest that has been held back must outlast both changes of
    // scene.
    Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
    ASSERT_TRUE(Game.StepUntilIn("World"));
    EXPECT_TRUE(Game.StepUntil([this] { return ShowsChest(); }, 1200));
}

// With hasty fingers, and a game that ends at any moment.
TEST_F(Missions, PayAWholeWeekOnce)
{
    using Wallet = std::map<Consumable, std::int64_t>; // pieces, or quarters of an hour
    const auto add = [](Wallet& wallet, const Reward& reward)
    {
        // Pieces and time go into the same number: an amount of 2 counts 2, and so do 30 minutes.
        for (const ConsumableAmount& each : reward.CurrencyAmounts)
            wallet[each.Consumable] += each.Amount + each.Duration / 15min;
    };
    const auto owned = [this](const Wallet& expected)
    {
        Wallet wallet;
        // Reads just the consumables that are expected, so both wallets have the same keys and can
        // be compared as a whole.
        for (const auto& [consumable, amount] : expected)
        {
            // Time runs on while the game is stepped, so it is rounded to the nearest quarter: 29
            // minutes left give (29 + 7) / 15 = 2, and so do 23, but 22 give 1.
            const auto left = Game.Get<ICurrencyInventory>().TimeLeft(consumable);
            wallet[consumable] = left > 0min ? (left + 7min) / 15min : Owned(consumable);
        }
        return wallet;
    };
    const auto tapTwice = [this](const Engine::Component& target)
    {
        Game.Tap(target);
        Game.Tap(target);
        Game.Step(60);
    };

    Game.Clock.SetUtcNow({std::chrono::year(2030) / 1 / 6, 8h}); // a Sunday
    Game.Restart();                                              // until then the game doesn't believe it
    auto& inventory = Game.Get<ICurrencyInventory>();
    // Depositing the negative of the time left takes it away, so the count of quarters starts from
    // nothing.
    inventory.Deposit({Consumable::InfiniteLife, -inventory.TimeLeft(Consumable::InfiniteLife)}, "test");
    for (int day = 0; day < 7; ++day)
    {
        SCOPED_TRACE(day);
        ComeHomeAt(50);
        const std::int32_t points = Record().weeklyCollected;
        // Three missions a day bring three points. A claim lost or counted twice on the day before
        // stops the test here.
        ASSERT_EQ(points, 3 * day);
        Wallet expected;
        std::set<std::int32_t> drawn;
        // Puts each mission at its goal by hand and notes what it has to bring.
        for (MissionParticipationData& mission : Record().missionData)
        {
            EXPECT_FALSE(mission.isClaimed);
            drawn.insert(mission.worldMissionIndex);
            const auto& data =
                WorldMissionStructure::AllWorldMissions()[std::size_t(mission.worldMissionIndex)];
            mission.currentCollected = data.GoalCollection;
            add(expected, data.GoalReward);
        }
        EXPECT_EQ(drawn.size(), 3u) << "no two alike";
        // Chests that today's three points reach: on day 1 the points go from 3 to 6, so the chest
        // at 5 is due. One at exactly 3 would belong to the day before.
        for (const WeeklyReward& chest : WorldMissionStructure::WeeklyRewardMissions())
            if (chest.Threshold > points && chest.Threshold <= points + 3)
                add(expected, chest.Chest);
        // Turns the gains into final balances by adding what is owned before the claims. The loop
        // runs over a wallet of its own, so expected may change meanwhile.
        for (const auto& [consumable, amount] : owned(expected))
            expected[consumable] += amount;
        Game.Get<WorldMissionManager>().SaveStorage();

        OpenPageAndWait();
        // The week ends at the midnight after the seventh day, so the date is the same on all days
        // of the loop.
        EXPECT_EQ(Page().weeklyCountdown->ExpireDateTime(),
                  Engine::DateTime(std::chrono::year(2030) / 1 / 13, 0h));
        // Days 0, 3 and 6 claim all at once, days 1 and 4 one by one from the last, and days 2 and
        // 5 likewise but with a kill after each round. An open chest is tapped away first.
        while (!Game.Get<WorldMissionManager>().ClaimableMissions().empty())
        {
            const auto claimable = Game.Get<WorldMissionManager>().ClaimableMissions();
            if (ShowsChest())
                tapTwice(*Game.Home().Services.Get<RewardPanelView>().fullButton);
            else if (day % 3 == 0)
                tapTwice(*Page().claimAllButton);
            else
                tapTwice(*Page().GetMissionView(claimable.back()).claimButton);
            if (day % 3 != 2)
                continue;
            Game.Kill();
            ASSERT_TRUE(Game.StepUntilHome());
            OpenPageAndWait();
        }
        EXPECT_EQ(owned(expected), expected);
        EXPECT_EQ(Record().weeklyCollected, points + 3);
        Game.Clock.Advance(24h);
    }
    // The seven days have brought 21 points, and the clock has passed the end of the week, so the
    // count begins again.
    ComeHomeAt(50);
    EXPECT_EQ(Record().weeklyCollected, 0);
}

TEST_F(Missions, StayOverMidnightUntilThePlayerComesHomeAgain)
{
    ComeHome(0);
    OpenPageAndWait();
    // The whole record as text, so that a change in whichever field it contains shows up below.
    const std::string before = Engine::ToJson(Record());
    const auto goTo = [this](MetaScreenId page)
    { Game.Home().Services.Get<MetaNavigationController>().NativeNavigate(static_cast<int>(page)); };
    goTo(MetaScreenId::Home);
    // Moves the clock to one hour after the end of these missions, whatever time it is now.
    Game.Clock.Advance(Record().missionEndDate + 1h - Game.Clock.UtcNow());
    for (const bool isFocused : {false, true}) // she looks at another app
        Game.Root->Stage().Screen.FocusChanged.Raise(isFocused);
    Game.Step(900);
    EXPECT_EQ(Engine::ToJson(Record()), before);
    goTo(MetaScreenId::Missions);
    Game.Step(120); // until all can be claimed
    Game.Tap(*Page().GetMissionView(0).claimButton);
    // The old mission still pays after its end, because the player has not come home since. Doing
    // so below replaces it with new ones, of which none is ready to claim.
    EXPECT_EQ(Paid(), 250);

    ComeHomeAt(50);
    EXPECT_GT(Record().missionEndDate, Game.Clock.UtcNow());
    EXPECT_TRUE(Game.Get<WorldMissionManager>().ClaimableMissions().empty());
}

// He has played on another device.
TEST_F(Missions, OpenAsSoonAsTheServerKnowsThatThePlayerIsFarEnough)
{
    ComeHomeAt(30);
    OpenPage();
    EXPECT_FALSE(Page().window->IsActive());
    auto& progression = Game.Get<ILevelProgressionManager>();
    progression.SetCurrentLevel(50);
    progression.OnLevelProgressionUpdated.Raise();
    // No frame is stepped after the event, so its handlers must open the page themselves.
    EXPECT_TRUE(Page().window->IsActive());
    EXPECT_FALSE(Game.Root->Stage().Root().FindInTree<MetaScreenLockedView>(Engine::Inactive::Skip))
        << "the door still covers them";
    EXPECT_EQ(Record().missionData.size(), 3u);
}

TEST_F(Missions, ExplainThemselvesWhenTheyOpen)
{
    // Replaces the whole record: two other tutorials count as seen, and the fields not named here
    // go back to their defaults.
    Game.Get<IMutableStorage<PlayerTutorialData>>().Data() = {.hasSeenSocialGiftTutorial = true,
                                                              .hasSeenNeighbor1Tutorial = true};
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(45);
    GameToWorldContext won;
    won.Empty = false;
    won.CompletedLevel = true;
    const auto toHome = Game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(won));
    Game.Step(3); // until the old scene has gone
    ASSERT_TRUE(Game.StepUntilIn("World"));
    ASSERT_TRUE(Game.StepUntil([this] { return Page().missionInfoPopup->IsShown(); }, 1200));
    // The test has not navigated: the game itself must have gone to the page to explain it.
    EXPECT_EQ(Game.Home().Services.Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Missions);
    Game.Step(120);
    Game.Tap(*Page().missionInfoCloseButton);
    Game.Step(60);
    EXPECT_FALSE(Page().missionInfoPopup->Owner().IsActive());

    Game.Tap(*Page().weeklyRewardButtons[1]);
    EXPECT_TRUE(Page().chestContentTab->Owner().IsActive());
}

TEST_F(Missions, TellWhatIsInAChestBesideItAlsoWhenThePhoneIsUnfolded)
{
    ComeHome(3);
    Game.FitScreen({540, 1170});
    OpenPageAndWait();
    const ChestContentTab& bubble = *Page().chestContentTab;
    Tap(*Page().weeklyRewardButtons[1]);
    // The screen changes while the bubble is open. The second tap opens it in the new layout and
    // so gives the height to compare with, which the bubble left open must already have had, to
    // within a pixel.
    Game.FitScreen({900, 1000});
    Game.Step(2);
    const float unfolded = Game.PixelOf(bubble).y;
    Tap(*Page().weeklyRewardButtons[1]);
    ASSERT_TRUE(bubble.IsLive()) << "it is opened anew";
    EXPECT_NEAR(unfolded, Game.PixelOf(bubble).y, 1);
}

} // namespace Vorsk::World
