/*
 * Plays a homecoming after a won level and compares the numbers on the screen with the player's
 * wallet. ComingHome prepares the player, and its Win puts the gains into a stored context and
 * loads the world scene from a copy of it. The tests read the coin counter at once, to see where
 * it starts, or after WatchToTheEnd, to see where it stops. Summary turns wallet and screen into
 * one text, so that whole runs can be compared. What Get returns belongs to the current scene and
 * has to be looked up again after another Win.
 */
#include "LongRun.h"
#include "app/PlayedGame.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "events/CollectionManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/RewardPanelView.h"
#include "online/ReleaseMetaDataCache.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <random>
#include <sstream>
#include <string>

namespace Vorsk::World
{

using namespace Shared;
using Online::EventId;

// A player comes home with 40 coins and 30 leaves, both doubled.
class ComingHome
{
public:
    explicit ComingHome(int level = 28)
    {
        Game.GivePet();
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        Game.Get<WorldEventManager>().ResetAll();
        Game.Get<WorldEventManager>().TryJoinEvent(EventId::HatOfPossibility);
        auto& wallet = Game.Get<ICurrencyInventory>();
        // Deposits the difference, so that the wallet holds 500 coins whatever a new game starts
        // with: 200 would get 300 more.
        wallet.Deposit(Consumable::Coin, 500 - wallet.Amount(Consumable::Coin), "test");
        Win();
    }

    void Win()
    {
        auto& won = Game.Get<IMutableStorage<GameToWorldContext>>();
        won.Data() = {.Empty = false, .CompletedLevel = true, .Multiplier = 2};
        won.Data().GatheredCurrencies[Consumable::Coin] = 40;
        won.Data().CollectedItems = {{{Switcher::GridItemType::Piece, Switcher::GridColor::Green}, 30}};
        won.Save();
        Game.Get<Engine::TaskScope>().Start(
            Game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(won.Data())));
        Game.Step(3); // until the old scene has gone
        // Scene() is null while another kind of scene is open, so it is asked first. On a second
        // Win the steps above keep the old world from passing for the new one.
        Game.StepUntil([this] { return Scene() && !Game.Get<LoadingScreen>().Owner().IsActive(); });
    }

    WorldScene* Scene() { return dynamic_cast<WorldScene*>(Game.Root->Scenes().Scene()); }
    template <class T>
    T& Get()
    {
        return Scene()->Services().Get<T>();
    }

    void Tap()
    {
        const Engine::Vec2f middle = Game.Root->Stage().Screen.Size * 0.5f;
        Game.Touch(middle, middle);
    }

    // Until nothing flies any more, with a tap for every panel.
    void WatchToTheEnd()
    {
        // Any lock sets the count back, so the loop ends after some 300 frames in a row without
        // one.
        for (int quiet = 0; quiet < 300; ++quiet)
        {
            Game.Step();
            if (Get<WorldInputToggler>().IsAnythingLocked())
                quiet = 0;
            // A panel is tapped once input has been free for more than 100 frames, and again in
            // each frame until it closes or something locks.
            if (Get<RewardPanelView>().Owner().IsActive() && quiet > 100)
                Tap();
        }
    }

    // All that the player owns, and all that he reads.
    std::string Summary()
    {
        std::ostringstream summary;
        for (const auto& [consumable, name] : Engine::NamedValues<Consumable>)
            summary << name << ' ' << Game.Get<ICurrencyInventory>().Amount(consumable) << '\n';
        const EventBarView& leaves = *Get<WorldUIController>().QueryEventView(EventId::HatOfPossibility);
        const RewardItemView& icon = *leaves.rewardIcon;
        // The icon has one label for a time and one for a number, and the text comes from the one
        // in use.
        const Engine::Text& reward =
            icon.labelDuration->Owner().IsActiveSelf() ? *icon.durationText : *icon.quantityText;
        summary
            << "counter " << Get<MetaTopAreaController>().GetCoinLastSet() << '\n'
            << "leaves " << leaves.barText->Content << ' ' << reward.Content << '\n'
            << "collected "
            << Game.Get<WorldEventManager>().GetWorldEventState(EventId::HatOfPossibility)->TotalCollected()
            << '\n'
            << "next feature " << Get<ForeshadowBarView>().barLabel->Content << '\n';
        return summary.str();
    }

    PlayedGame Game;
};

TEST(HandOut, StartsWithWhatThePlayerHadAndEndsWithWhatHeOwns)
{
    ComingHome home;
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(), 500);
    home.WatchToTheEnd();
    const int owned = home.Game.Get<ICurrencyInventory>().Amount(Consumable::Coin);
    // 500 + 80 + 50 makes 630: the multiplier counts for the gathered coins and not for the
    // reward.
    EXPECT_EQ(owned, 500 + 2 * 40 + 50); // with the first reward for leaves
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(), owned);

    // The counter has to start again from the 630 coins owned before this win, without what the
    // win brings.
    home.Win();
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(), owned);
}

// That of a race which has ended while the player was in a level.
TEST(HandOut, ShowsNoDebtToWhoHasSpentAPrizeBeforeHeSeesIt)
{
    ComingHome home;
    home.WatchToTheEnd();
    // The prize is listed without a deposit, and the wallet holds far fewer than 5000 coins. Taken
    // off the balance until it has been shown, it would push the counter below zero, so the
    // counter has to start at 0.
    home.Game.Get<CollectionManager>().Rewards()[EventId::AgilityRace] = {{{{Consumable::Coin, 5000}}}};
    home.Win();
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(), 0);
    home.WatchToTheEnd();
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(),
              home.Game.Get<ICurrencyInventory>().Amount(Consumable::Coin));
}

TEST(HandOut, CountsTheFirstCoinsWithoutAShow)
{
    ComingHome home(2);
    home.WatchToTheEnd();
    EXPECT_EQ(home.Get<MetaTopAreaController>().GetCoinLastSet(),
              home.Game.Get<ICurrencyInventory>().Amount(Consumable::Coin));
}

// The level that opens the event has brought leaves for it, and with them its first rewards.
TEST(HandOut, PromisesTheFirstRewardOfAnEventThatOpensJustThen)
{
    ComingHome home(25);
    const EventBarView& leaves = *home.Get<WorldUIController>().QueryEventView(EventId::HatOfPossibility);
    EXPECT_FALSE(leaves.Owner().IsActive());
    ASSERT_TRUE(home.Game.StepUntil([&] { return leaves.Owner().IsActive(); }));
    EXPECT_EQ(leaves.rewardIcon->quantityText->Content, "x50");
}

TEST(HandOut, ShowsTheWayToTheNextFeatureThatTheServerNames)
{
    // The news arrives at four different points of the show, and the text at its end must not
    // depend on which.
    for (const int frame : {5, 35, 65, 95})
    {
        ComingHome home;
        home.Game.Step(frame);
        home.Game.Get<Online::ReleaseMetaDataCache>().NewDataReceived({.maxLevel = 28});
        home.WatchToTheEnd();
        EXPECT_EQ(home.Get<ForeshadowBarView>().barLabel->Content, "1/2") << "after " << frame << " frames";
    }
}

TEST(HandOut, EndsWithTheSameNumbersWheneverItIsSkipped)
{
    const std::string whole = [&]
    {
        ComingHome home;
        home.WatchToTheEnd();
        return home.Summary();
    }();
    // The fixed seed gives the same frames in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int run = 0; run < (IsLongRun ? 1000 : 6); ++run)
    {
        const int frame = std::uniform_int_distribution(0, 330)(random);
        ComingHome home;
        home.Game.Step(frame);
        home.Tap();
        home.WatchToTheEnd();
        ASSERT_EQ(home.Summary(), whole) << "skipped after " << frame << " frames";
    }
}

} // namespace Vorsk::World
