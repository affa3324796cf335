#pragma once

#include "OfferEvent.h"
#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "online/EventRecords.h"
#include "tests/backend/GameServer.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <stdexcept>
#include <string>
#include <tuple>
#include <utility>

namespace Vorsk::World
{

// Ann plays with a server, on which Ben is too.
class PlayerOnline : public testing::Test
{
protected:
    // She has got so far, and an event runs for two days that Ben has joined.
    PlayerOnline(int level, const std::string& event, Shared::Online::PluginId kind, int goal)
    {
        OfferEvent(Server, Ann, event, kind, goal, Game.Clock.UtcNow());
        for (const auto& [id, name, pet] : {std::tuple(Ann, "Ann", "100"), std::tuple(Ben, "Ben", "200")})
            Server.Write(id, "/profile",
                         R"({"id":)" + std::to_string(id) + R"(,"name":")" + name +
                             R"(","avatar":{"headId":5},"pet":{"name":"Tom","type":)" + pet + "}}");
        Server.Write(Ann, "/progression/currentLevel", std::to_string(level));
        Server.Call(Ben, "WorldEventService.Join",
                    R"({"id":")" + event + R"(","type":)" + std::to_string(static_cast<int>(kind)) + "}");
    }
    void Begin()
    {
        const int level = std::stoi(Server.Read(Ann, "/progression/currentLevel"));
        EXPECT_TRUE(Game.Agree() && Game.StepUntilBegun());
        EXPECT_TRUE(Game.StepUntil([&] { return Progress().CurrentLevel() == level; }));
    }
    Shared::ILevelProgressionManager& Progress() { return Game.Get<Shared::ILevelProgressionManager>(); }

    // What she sees.
    template <class T>
    T* Find()
    {
        return Game.Root->Stage().Root().FindInTree<T>(Engine::Inactive::Skip);
    }
    // Offers come first.
    template <class T>
    T& Await()
    {
        const auto hasCome = [this]
        {
            if (Find<T>())
                return true;
            if (Game.IsHome())
                if (const auto& offer = Game.Home().EndlessOffers.closeButton; offer->IsLive())
                    Game.Tap(*offer);
            return false;
        };
        if (!Game.StepUntil(hasCome))
            throw std::runtime_error("There is no " + Engine::TypeName<T>());
        Game.Step(90); // until it has come in
        return *Find<T>();
    }
    void Tap(const Engine::Component& button)
    {
        Game.Tap(button);
        Game.Step(90);
    }

    // From a won level. Answers after how many frames she may touch everything; the server says nothing more
    // from this one on.
    int ComeHomeFrom(Shared::GameToWorldContext level, int silentFrom = -1)
    {
        level.Empty = false;
        level.CompletedLevel = true;
        Game.Get<Shared::IMutableStorage<Shared::GameToWorldContext>>().Data() = std::move(level);
        int frames = 0;
        const Engine::Connection stepped = Game.Stepped.Connect(
            [&]
            {
                if (frames++ == silentFrom)
                    Server.Freeze();
            });
        EXPECT_TRUE(Game.ComeHome());
        return frames;
    }
    // The server is silent until she has seen the popup.
    void WantToPlay()
    {
        Server.Freeze();
        Game.Tap(Game.Home().Play);
        const auto& popup = Game.Get<Shared::PlayPopupView>();
        ASSERT_TRUE(Game.StepUntil([&] { return popup.IsShown(); }, 60 * 3));
        Game.Step(60); // until it has come in
        Tap(*popup.closeButton);
        Server.Thaw();
        const auto& connection = Game.Get<Shared::Online::IConnectionHandler>();
        ASSERT_TRUE(Game.StepUntil([&] { return connection.IsConnected(); }));
    }

    using GameServer = Tests::GameServer;
    GameServer Server{GameServer::Security::Tls};
    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    const GameServer::PlayerId Ben = Server.PlayerOf("Ben's phone");
    Shared::PlayedGame Game{Shared::SettingsFor(Server)};
};

} // namespace Vorsk::World
