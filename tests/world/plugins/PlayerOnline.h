#pragma once

#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "tests/backend/GameServer.h"

#include <gtest/gtest.h>

#include <string>

namespace Vorsk::World
{

// Ann plays with a server, and Ben is known there too.
class PlayerOnline : public testing::Test
{
protected:
    explicit PlayerOnline(int level)
    {
        Server.Write(Ann, "/progression/currentLevel", std::to_string(level));
        Introduce(Ann, "Ann", Shared::Online::PetType::Cat);
        Introduce(Ben, "Ben", Shared::Online::PetType::Dog);
    }
    void Introduce(Tests::GameServer::PlayerId id, const std::string& name, Shared::Online::PetType pet)
    {
        Server.Write(id, "/profile",
                     R"({"id":)" + std::to_string(id) + R"(,"name":")" + name +
                         R"(","avatar":{"headId":5},"pet":{"name":"Tom","type":)" +
                         std::to_string(static_cast<int>(pet)) + "}}");
    }
    void Begin()
    {
        const int level = std::stoi(Server.Read(Ann, "/progression/currentLevel"));
        EXPECT_TRUE(Game.Agree());
        EXPECT_TRUE(Game.StepUntil(
            [&] { return Game.Get<Shared::ILevelProgressionManager>().CurrentLevel() == level; }));
    }

    // What the player sees.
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
    void Tap(const Engine::Component& button)
    {
        Game.Tap(button);
        Game.Step(90);
    }

    Tests::GameServer Server{Tests::GameServer::Security::Tls};
    const Tests::GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    const Tests::GameServer::PlayerId Ben = Server.PlayerOf("Ben's phone");
    Shared::PlayedGame Game{Shared::SettingsFor(Server)};
};

} // namespace Vorsk::World
