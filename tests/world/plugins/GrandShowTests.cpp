#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "core/storage/Backend.h"
#include "events/EndOfContentManager.h"
#include "events/GrandShow.h"
#include "events/OnlineEventManager.h"
#include "events/ladder/GenericEventJoinView.h"
#include "events/ladder/GenericEventPanelView.h"
#include "events/ladder/TakeoverPopupView.h"
#include "events/show/EndOfContentCeremonyView.h"
#include "events/show/EndOfContentLeaderboardView.h"
#include "online/ISignInService.h"
#include "people/AlertManager.h"
#include "world/yard/WorldGeometryContainer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <string>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;
using Online::EventId;
using Tests::GameServer;

// Ann has won the last level, and the server has a round of the show for her and Ben.
class GrandShowAtHome : public testing::Test
{
protected:
    GrandShowAtHome()
    {
        Server.Write(GameServer::World, "/releaseInfo/maxLevel", "100");
        Server.Write(Ann, "/plugins/state", R"({"1":{"id":"show","version":1}})");
        Server.Write(Ann, "/progression/currentLevel", "101");
        for (const auto& [id, name, pet] : {std::tuple(Ann, "Ann", "100"), std::tuple(Ben, "Ben", "200")})
            Server.Write(id, "/profile",
                         R"({"id":)" + std::to_string(id) + R"(,"name":")" + name +
                             R"(","avatar":{"headId":5},"pet":{"name":"Tom","type":)" + pet + "}}");
        Offer();
        Server.Call(Ben, "WorldEventService.Join", R"({"id":"show","type":1})");
        EXPECT_TRUE(Game.Agree());
        EXPECT_TRUE(Game.StepUntil([this] { return Level() == 101; }));
    }

    // It lasts two days.
    void Offer()
    {
        const auto now = Game.Clock.UtcNow().UnixMilliseconds();
        Server.Write(GameServer::World, "/offers/show",
                     R"({"eventId":"show","type":1,"startTime":)" + std::to_string(now - 1000) +
                         R"(,"endTime":)" + std::to_string(now + 48 * 3'600'000) +
                         R"(,"tier":0,"goalNumberOfLevels":0})");
    }
    std::int32_t Level() { return Game.Get<ILevelProgressionManager>().CurrentLevel(); }

    template <class T>
    T* Find()
    {
        return Game.Root->Stage().Root().FindInTree<T>(Engine::Inactive::Skip);
    }
    template <class T>
    T& Await()
    {
        const auto hasCome = [this]
        {
            if (Game.IsHome())
                if (const auto& offer = Game.Home().EndlessOffers.closeButton; offer->IsLive())
                    Game.Tap(*offer);
            return Find<T>() != nullptr;
        };
        EXPECT_TRUE(Game.StepUntil(hasCome)) << Engine::TypeName<T>();
        Game.Step(90); // until it has come in
        return *Find<T>();
    }
    void Tap(const ButtonView& button)
    {
        Game.Tap(button);
        Game.Step(90);
    }

    void Enter()
    {
        Tap(*Await<TakeoverPopupView>().hideButton);
        Tap(*Await<GenericEventPanelView>().joinButton);
    }

    GameServer Server{GameServer::Security::Tls};
    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    const GameServer::PlayerId Ben = Server.PlayerOf("Ben's phone");
    PlayedGame Game{SettingsFor(Server)};
};

TEST_F(GrandShowAtHome, OpensByItselfAndLeadsIntoItsFirstStage)
{
    Enter();
    auto& leaderboard = Await<EndOfContentLeaderboardView>();
    EXPECT_TRUE(Game.Home().Services.Get<WorldGeometryContainer>().endOfContentEnvironment->IsActive());
    Tap(*leaderboard.claimButton);
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Get<PlayPopupView>().IsShown(); }));
}

} // namespace Vorsk::World
