#include "LongRun.h"
#include "app/ServerSettings.h"
#include "core/storage/Storage.h"
#include "developer/PlayerByTouch.h"
#include "engine/base/Json.h"
#include "events/CollectionManager.h"
#include "events/EndOfContentManager.h"
#include "events/OnlineEventManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Developer
{

using namespace Shared;
using Tests::GameServer;

// Ann has won all levels, and the yard is full of others who take part in the show.
struct ShowServer : GameServer
{
    ShowServer()
        : GameServer(Security::Tls)
    {
        Write(World, "/releaseInfo/maxLevel", "100");
        Write(World, "/offers/show",
              R"({"eventId":"show","type":1,"startTime":0,"endTime":4000000000000,"tier":0,)"
              R"("goalNumberOfLevels":0})");
        Write(Ann, "/plugins/state", R"({"1":{"id":"show","version":1}})");
        Write(Ann, "/progression/currentLevel", "101");
        Settle(Ann, 100);
        for (int other = 0; other < 15; ++other)
        {
            const PlayerId id = PlayerOf("phone " + std::to_string(other));
            Settle(id, 200);
            Call(id, "WorldEventService.Join", R"({"id":"show","type":1})");
        }
    }

    void Settle(PlayerId id, int pet)
    {
        const std::string number = std::to_string(id);
        Write(id, "/profile",
              R"({"id":)" + number + R"(,"name":"Player )" + number +
                  R"(","avatar":{"headId":5},"pet":{"name":"Tom","type":)" + std::to_string(pet) + "}}");
    }

    const PlayerId Ann = PlayerOf("Ann's phone");
};

//     SWITCHER_LONG_TESTS=1 build/release/developer_tests --gtest_filter='*GrandShow*'
TEST(SelfPlay, GoesOnInTheGrandShow)
{
    ShowServer server;
    PlayerByTouch player(SettingsFor(server), 7, {});
    player.Game.FramePause = std::chrono::milliseconds(1);
    ASSERT_TRUE(player.PlayUntil(101)) << player.Tell();
    player.Game.Root->Stage().Clock.TimeScale = 8;

    const auto& show = player.Game.Get<EndOfContentManager>();
    const auto& collection = player.Game.Get<CollectionManager>();
    const auto& progression = player.Game.Get<ILevelProgressionManager>();
    const auto yard = [&] { return Engine::ToJson(player.Game.Get<IMutableStorage<SaveLureData>>().Data()); };
    const std::string yardBefore = yard();
    std::int64_t points = 0;
    std::size_t mostCaught = 0;
    const int last = IsLongRun ? 200 : 3;
    for (int won = 1; won <= last; ++won)
    {
        ASSERT_TRUE(player.PlayUntil([&] { return progression.EndOfContentCurrentLevel() > won; }))
            << player.Tell();
        const std::vector<std::int64_t>& caught = show.CaughtPets();
        const auto& target = collection.Level().SaveLureTarget;
        EXPECT_EQ(target.has_value(), won % 3 == 0) << "stage " << won;
        std::int64_t expected = 1;
        if (target)
            expected += (target->id != server.Ann && !show.IsPlayerPetLured() ? 1 : 0) +
                        std::ranges::count_if(caught, [&](std::int64_t pet) { return pet != target->id; });
        EXPECT_EQ(collection.Show().Points, expected) << "stage " << won;
        points += expected;
        mostCaught = std::max(mostCaught, caught.size());
    }
    EXPECT_TRUE(player.Game.StepUntil(
        [&]
        {
            return GetUserIdScore(
                       *player.Game.Get<OnlineEventManager>().Status(Online::EventId::EndOfContent),
                       server.Ann) == points;
        }));
    EXPECT_EQ(mostCaught, IsLongRun ? 10 : 1);
    EXPECT_EQ(yard(), yardBefore);
    EXPECT_THAT(player.Errors, testing::IsEmpty()) << player.Tell();
}

} // namespace Vorsk::Developer
