#include "online/OnlineGame.h"
#include "online/ReleaseMetaDataCache.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;
using Tests::Fault;
using Tests::GameServer;

struct VersionUpdate : testing::Test
{
    bool IsUpdateRequired(const std::string& version)
    {
        return *Game.Finish(Game.Get<IVersionUpdateService>().IsUpdateRequiredAsync(version));
    }

    GameServer Server;
    OnlineGame Game{Server};
};

TEST_F(VersionUpdate, ComparesNumbersNotText)
{
    const struct
    {
        const char* Installed;
        const char* Minimum;
        bool IsRequired;
    } cases[] = {{"1.4.0", R"({"major":1,"minor":4,"patch":1})", true},
                 {"1.4.0", R"({"major":1,"minor":4,"patch":0})", false},
                 {"1.4.0", R"({"major":1,"minor":3,"patch":9})", false},
                 {"1.4.0", R"({"major":2,"minor":0,"patch":0})", true},
                 {"1.10.0", R"({"major":1,"minor":9,"patch":5})", false},
                 {"v2.0.10 (417)", R"({"major":2,"minor":0,"patch":11})", true},
                 {"1.4.0-beta", R"({"major":1,"minor":4,"patch":0})", false},
                 {"1.4.0", "null", false},
                 {"unknown", R"({"major":9,"minor":0,"patch":0})", false},
                 {"1.4.99999999999", R"({"major":9,"minor":0,"patch":0})", false}};
    for (const auto& [installed, minimum, isRequired] : cases)
    {
        Server.Write(GameServer::World, "/releaseInfo/minimum", minimum);
        EXPECT_EQ(IsUpdateRequired(installed), isRequired) << installed << " against " << minimum;
    }
}

TEST_F(VersionUpdate, LetsThePlayerInWhenNobodyKnows)
{
    Server.Write(GameServer::World, "/releaseInfo", R"({"maxLevel":700,"minimum":{"major":9}})");
    for (const Fault& fault : {Fault::Late(1min), Fault::Refused("", 500), Fault::Garbage(), Fault::Cut()})
    {
        Server.Spoil("/v2/releaseinfo", fault);
        Game.Speed = fault.What == Fault::Kind::Late ? 10 : 1;
        EXPECT_FALSE(IsUpdateRequired("1.0.0"));
    }
    EXPECT_EQ(Game.Get<ReleaseMetaDataCache>().GetActiveData().maxLevel, ReleaseMetaDataCache::EveryLevel);
    EXPECT_TRUE(IsUpdateRequired("1.0.0"));
    EXPECT_EQ(Game.Get<ReleaseMetaDataCache>().GetActiveData().maxLevel, 700);
    for (const char* nothing : {"null", R"({"message":"Busy"})"})
    {
        Server.Write(GameServer::World, "/releaseInfo", nothing);
        EXPECT_FALSE(IsUpdateRequired("1.0.0"));
        EXPECT_EQ(Game.Get<ReleaseMetaDataCache>().GetActiveData().maxLevel, 700);
    }
}

TEST_F(VersionUpdate, LeavesForTheStoreOnlyWhenThePlayerAgrees)
{
    const Engine::Task<> update = Game.Get<IVersionUpdateService>().UpdateAsync();
    Game.PlayFrame();
    EXPECT_EQ(Game.Surroundings.Events, (std::vector<std::string>{"Meta: ForcedUpdate Opened", "popup"}));
    Game.Surroundings.UpdatePressed.Complete();
    EXPECT_EQ(Game.Surroundings.Events,
              (std::vector<std::string>{"Meta: ForcedUpdate Opened", "popup",
                                        "open market://details?id=our.game", "quit"}));
}

TEST_F(VersionUpdate, GoesOnWhereNothingOpensTheStore)
{
    Game.Get<OnlineSettings>().StorePage = "https://store/our.game";
    Game.Surroundings.KnowsLinks = false;
    Game.Get<IVersionUpdateService>().RedirectToAppStore();
    EXPECT_EQ(Game.Surroundings.Events, std::vector<std::string>{"open https://store/our.game"});
}

TEST_F(VersionUpdate, KeepsTheReleaseInForceAndThoseToCome)
{
    ReleaseMetaDataCache& cache = Game.Get<ReleaseMetaDataCache>();
    int updates = 0;
    const auto updated = cache.OnReleaseMetaDataUpdated.Connect([&] { ++updates; });
    const std::int64_t now = Game.Clock.UtcNow().UnixMilliseconds();
    const auto activeAfter = [&](std::int64_t release, std::int64_t maxLevel)
    {
        cache.NewDataReceived({.nextRelease = release, .maxLevel = maxLevel});
        return cache.GetActiveData().maxLevel;
    };
    EXPECT_EQ(activeAfter(now + 5000, 30), 30) << "nothing else is known";
    EXPECT_EQ(activeAfter(now + 5000, 31), 30) << "known already";
    EXPECT_EQ(activeAfter(now - 9000, 10), 10);
    EXPECT_EQ(activeAfter(now - 2000, 20), 20);
    EXPECT_EQ(updates, 3);
    Game.Clock.Advance(6s);
    EXPECT_EQ(cache.GetActiveData().maxLevel, 30);

    Game.Restart();
    EXPECT_EQ(Game.Get<ReleaseMetaDataCache>().GetActiveData().maxLevel, 30);
}

} // namespace
} // namespace Vorsk::Shared::Online
