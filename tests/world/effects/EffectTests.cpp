/*
 * Checks the effects that fly to the counters and bars of home by stepping frames and reading the
 * texts that change. The fixture hangs a small home of real views below the stage and gives it a
 * scope below the game's; Install fills both. A test sets a counter or bar to the state before a
 * win and starts a sequence, and Watch records the text until the flow is done. Both the values on
 * the way and the last one count, also when a second sequence cuts the first one short.
 */
#include "app/PlayedGame.h"
#include "events/CollectionManager.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/RewardPanelView.h"
#include "levels/start/PlayButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/Registration.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowConfig.h"

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace Shared;
using Online::EventId;
using testing::ElementsAre;

// The counters and bars of home, with the effects that fly to them.
class HomeEffects : public testing::Test
{
protected:
    HomeEffects()
        : Home(Game.Root->Stage().Root().AddChild("Home"))
        , Services([this](Engine::ContainerBuilder& builder) { Install(builder); }, &Game.Root->Services())
    {
        // The scope has to be in place before Wake, since views may look for their services when
        // they wake.
        Home.SetServices(Services);
        Game.Root->Stage().Wake(Home);
        Game.Step();
    }
    // Members are destroyed after this body, so Home goes while Services still exists.
    ~HomeEffects() override { Home.Destroy(); }

    void Install(Engine::ContainerBuilder& builder)
    {
        Home.Add<Engine::Rect>();
        Home.Add<Engine::Canvas>().Order = 1000; // above the start of the game
        auto& top = Home.Add<MetaTopAreaView>();
        builder.Instance(top);
        builder.Instance(Home.Add<WorldUIController>());
        // The return type is written out because a lambda's deduced type would drop the reference.
        const auto make = [this](const std::string& path) -> Engine::Object& {
            return Game.Root->Stage().Build(Game.Get<Engine::Assets>().Get<Engine::Template>(path)->Root(),
                                            Home);
        };
        top.Avatar = make("kit/AvatarFrame").Get<AvatarContainerView>();
        top.Lives = make("levelstart/LifeBar").Get<LifeBarView>();
        top.Coins = make("kit/CoinCounter").Get<CoinCounterView>();
        Bar = make("events/EventBar").Get<EventBarView>();
        builder.Instance(make("home/NavBar").Get<NavBarView>());
        builder.Instance(make("levelstart/PlayButton").Get<PlayButtonView>());
        make("events/RewardPanel");
        make("home/EffectPlayer");
        builder.Single<WorldInputToggler>();
        builder.Single<MetaTopAreaController>();
        // Comes last, when all the views built above are already in Home.
        InstallHomeEffects(builder, Home);
    }

    template <class T>
    T& Get()
    {
        return Services.Get<T>();
    }

    // What a text shows until the flow ends, one after the other.
    std::vector<std::string> Watch(const Engine::Text& text, const Engine::Task<>& flow)
    {
        // Starts with the text as it stands and adds one when it differs from the last, so a flow
        // that changes nothing gives a single entry. The limit of 1200 frames ends the wait for a
        // flow that hangs, and the check below then fails.
        std::vector<std::string> seen{text.Content};
        for (int frame = 0; frame < 60 * 20 && !flow.IsDone(); ++frame)
        {
            Game.Step();
            if (text.Content != seen.back())
                seen.push_back(text.Content);
        }
        EXPECT_TRUE(flow.IsDone());
        return seen;
    }

    std::size_t FlyingThings()
    {
        return Get<CanvasEffectPlayer>().Owner().AllInTree<CanvasParticle>().size();
    }

    PlayedGame Game;
    Engine::Object& Home;
    // Has to stand above Services: Install assigns it while Services is being built, and a member
    // declared later would not have been constructed yet.
    Engine::Ref<EventBarView> Bar;
    Engine::Scope Services;
};

TEST_F(HomeEffects, CoinsRaiseTheCounterToWhatTheWalletHolds)
{
    auto& counter = Get<MetaTopAreaController>();
    const auto bring = [&](int owned, int won, int multiplier)
    {
        // The wallet gets the end of the count and the label its beginning: 500 owned and 40 won
        // twice put 580 in the wallet and 500 on the counter. The deposit is the difference from
        // what the wallet holds now.
        auto& wallet = Game.Get<ICurrencyInventory>();
        wallet.Deposit(Consumable::Coin, owned + won * multiplier - wallet.Amount(Consumable::Coin), "test");
        counter.UpdateCoinLabel(owned);
        return Watch(*Get<MetaTopAreaView>().Coins->amount,
                     Get<WorldEffectSequencer>().CoinSequence(won, multiplier, {}, 100));
    };
    EXPECT_THAT(bring(500, 40, 2), ElementsAre("500", "520", "540", "560", "580"));
    // The last step takes the remainder: 7 coins arrive as 2, 2 and 3, and the 205 below as nine
    // times 20 and once 25.
    EXPECT_THAT(bring(600, 7, 1), ElementsAre("600", "602", "604", "607"));
    EXPECT_THAT(bring(700, 205, 1),
                ElementsAre("700", "720", "740", "760", "780", "800", "820", "840", "860", "880", "905"));
    EXPECT_THAT(bring(905, 0, 1), ElementsAre("905"));

    // Skipped: the counter has jumped to its end, and late coins add nothing.
    const Engine::Task<> late = Get<WorldEffectSequencer>().CoinSequence(40, 2, {}, {});
    EXPECT_THAT(Watch(*Get<MetaTopAreaView>().Coins->amount, late), ElementsAre("905"));
    Game.Step(60);
    EXPECT_EQ(FlyingThings(), 0u);
}

// Each number counts from the reward before, so the rewards lie at totals of 10, 30, 60 and 100. A
// total of 25 reads 15/20, one of 75 reads 15/40.
const WorldEvent Ladder(EventId::HatOfPossibility,
                        {OvrinPayoutId(200), OvrinPayoutId(201), OvrinPayoutId(202), OvrinPayoutId(203)},
                        {10, 20, 30, 40}, true);

WorldEventState StateAt(std::int32_t total)
{
    // Level 4 means that all four rewards are won. There is no fifth to point at, so the index
    // stays at 3 and Finished tells the difference.
    const std::int32_t level = Ladder.CalculateRewardLevel(total);
    return {{.WorldEventId = Ladder.Id(),
             .NumCollected = total,
             .RewardLevel = std::min(level, 3),
             .Finished = level == 4},
            Ladder};
}

TEST_F(HomeEffects, AnEventsBarGoesFromRewardToReward)
{
    Bar->SetBarData(Ladder, StateAt(25), true, false);
    const Engine::Task<> gain = Get<WorldEffectSequencer>().EventSequence(
        {.Event = Ladder, .Bar = *Bar, .Collected = 50, .Update = {{1, 75}}});
    Game.Step(25);
    EXPECT_EQ(FlyingThings(), 5u + 1u); // and the burst from which they come
    const std::vector<std::string> seen = Watch(*Bar->barText, gain);
    // Which counts are seen in between depends on the speed of the bar, so just the full and empty
    // ones are compared. The 50 pieces split into 5 up to 20/20, 30 up to 30/30 and 15 towards 40.
    std::vector<std::string> full;
    std::ranges::copy_if(seen, std::back_inserter(full),
                         [](const std::string& text)
                         { return text == "20/20" || text == "30/30" || text.starts_with("0/"); });
    EXPECT_THAT(full, ElementsAre("20/20", "0/30", "30/30", "0/40"));
    EXPECT_EQ(seen.back(), "15/40");

    // The last reward has no successor.
    const Engine::Task<> last = Get<WorldEffectSequencer>().UpdateEventBar(*Bar, Ladder, 3, 100);
    EXPECT_EQ(Watch(*Bar->barText, last).back(), "40/40");
    EXPECT_TRUE(Bar->maxOutObj->IsActiveSelf());
}

TEST_F(HomeEffects, ABarThatHasJumpedToItsEndStaysThere)
{
    Bar->SetBarData(Ladder, StateAt(5), true, false);
    const Engine::Task<> gain = Get<WorldEffectSequencer>().EventSequence(
        {.Event = Ladder, .Bar = *Bar, .Collected = 70, .Update = {{0, 75}}});
    Game.Step(100);
    // The jump proves something only while the bar is still on its way.
    ASSERT_NE(Bar->barText->Content, "15/40");
    const Engine::Task<> summary = Get<WorldEffectSequencer>().QuickGameWonSequence(
        Game.Get<RewardDataController>().GetRewards(Ladder.RewardStructure()),
        {{Ladder, StateAt(75), Bar, 70}, {Ladder, StateAt(75), {}, 1}}, {{Consumable::Coin, 20}});
    // Watch begins with the present text, so a single entry means that the bar jumped during the
    // call above and that the older flow, which runs on to its end, has not moved it since.
    EXPECT_EQ(Watch(*Bar->barText, gain), std::vector<std::string>{"15/40"});
    Game.Step(120);
    EXPECT_TRUE(summary.IsDone());
    EXPECT_EQ(Bar->barText->Content, "15/40");
    EXPECT_EQ(FlyingThings(), 0u);
}

TEST_F(HomeEffects, TheRewardPanelSendsEverythingToItsPlaceAfterATap)
{
    auto& panel = Get<RewardPanelView>();
    const auto rewards = Game.Get<RewardDataController>().GetRewards(
        std::vector{OvrinPayoutId(204), OvrinPayoutId(205)}); // 200 coins with a bomb, and a hammer
    // The coins are in the wallet before the panel shows them. The second round gets no further
    // deposit, so the counter must still read 200 after it.
    Game.Get<ICurrencyInventory>().Deposit(Consumable::Coin, 200, "test");
    Get<MetaTopAreaController>().UpdateCoinLabel(0);
    for (int round = 0; round < 2; ++round)
    {
        const Engine::Task<> handout = panel.StartEventHandoutPanel(rewards, EventId::HatOfPossibility);
        // Untouched, the panel waits and locks nothing; the tap starts the flight, which holds the
        // lock until it is over. The second round must again find three items and not six.
        Game.Step(200);
        EXPECT_EQ(panel.Owner().AllInTree<RewardItemView>().size(), 3u);
        EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
        Game.Tap(*panel.fullButton);
        EXPECT_TRUE(Get<WorldInputToggler>().IsLocked(StateLock::Reward));
        Game.Step(60 * 3);
        EXPECT_TRUE(handout.IsDone());
        EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
        EXPECT_FALSE(panel.Owner().IsActive());
        EXPECT_EQ(Get<MetaTopAreaController>().GetCoinLastSet(), 200);
        EXPECT_EQ(FlyingThings(), 0u);
    }
}

} // namespace Vorsk::World
