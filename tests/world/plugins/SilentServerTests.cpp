/*
 * Measures one undisturbed homecoming, then repeats it with a randomly chosen silentFrom and fresh
 * lures waiting in the inbox. Each visit must end within a time limit, still reach another page
 * and home again, and let the player play. The whole run is repeated for three kinds of event.
 */
#include "LongRun.h"
#include "PlayerOnline.h"
#include "people/SaveLureData.h"
#include "world/screens/MetaNavigationController.h"

#include <random>
#include <string>

namespace Vorsk::World
{

using namespace Shared;

// Ann comes home from won levels, and an event runs.
class SilentServer : public PlayerOnline, public testing::WithParamInterface<Online::PluginId>
{
protected:
    SilentServer()
        : PlayerOnline(62, "event", GetParam(), 5)
    {
        Begin();
        EXPECT_TRUE(Game.StepUntilHome());
    }

    // By six players of whom the server doesn't tell.
    void LurePet()
    {
        Game.Get<IMutableStorage<SaveLureData>>().Data() = {};
        Server.Spoil("UserProfileService.LoadUserProfile", Tests::Fault::Lost(), 6);
        for (int lure = 0; lure < 6; ++lure)
        {
            // The counter outlives the call, so a second visit is lured by phones 7 to 12, not 1
            // to 6 again. Each lure has one of the six spoiled profile loads.
            const auto by = std::to_string(Server.PlayerOf("phone " + std::to_string(++_strangers)));
            Server.PutIntoInbox(Ann, 200, R"({"byUserId":)" + by + R"(,"time":1})");
        }
        Game.Step(60); // until she has heard of it
    }
    void GoTo(MetaScreenId page)
    {
        const Engine::Task<> there = Game.Home().Services.Get<MetaNavigationController>().NavigateTo(page);
        EXPECT_TRUE(Game.StepUntil([&] { return there.IsDone(); }, 60 * 3));
    }

private:
    int _strangers = 0;
};

TEST_P(SilentServer, KeepsNobodyFromHomeNorFromPlaying)
{
    const int usual = ComeHomeFrom({});
    std::mt19937 random(3);
    for (int visit = 0; visit < (IsLongRun ? 30 : 2); ++visit)
    {
        // Falls within 0 to usual - 1, so usual must not be 0. The fixed seed repeats the same
        // moments in every run.
        const int silentFrom = static_cast<int>(random() % static_cast<unsigned>(usual));
        SCOPED_TRACE(silentFrom);
        LurePet();
        EXPECT_LT(ComeHomeFrom({}, silentFrom), usual + 60 * 5);
        GoTo(MetaScreenId(random() % MetaScreenCount));
        GoTo(MetaScreenId::Home);
        WantToPlay();
    }
}

INSTANTIATE_TEST_SUITE_P(Events, SilentServer,
                         testing::Values(Online::PluginId::AGILITY_RACE, Online::PluginId::ENDURANCE_RACE,
                                         Online::PluginId::DUEL));

} // namespace Vorsk::World
