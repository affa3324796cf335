/*
 * Brings a game to its home, answers for the server's races and compares the stage with stored
 * pictures. KnownRaces answers from Instances, which tests fill, and takes over News only on
 * Refresh. Views made through Open are given these races with their services. Racers builds the
 * entries that go into a race, and Expect compares what is on the stage.
 */
#pragma once

#include "app/PlayedGame.h"
#include "engine/stage/GoldenShapes.h"
#include "engine/stage/window/Window.h"
#include "events/IOnlineEventManager.h"
#include "events/RaceManagers.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

using Online::EventId;

// What the server says of the races.
struct KnownRaces final : IOnlineEventManager
{
    std::optional<Online::WorldEventInstanceEntry> Status(EventId event) const override
    {
        const auto found = Instances.find(event);
        return found == Instances.end() ? std::nullopt : std::optional(found->second);
    }
    bool IsRunning(EventId event) const override { return Instances.contains(event); }
    // Finishes without waiting for anything; when there is no news, the instance stays as it was.
    Engine::Task<> Refresh(EventId event) override
    {
        if (const auto news = News.find(event); news != News.end())
            Instances[event] = news->second;
        co_return;
    }

    std::map<EventId, Online::WorldEventInstanceEntry> Instances;
    std::map<EventId, Online::WorldEventInstanceEntry> News; // for who asks
};

// At the home of Mia, whose cat Tom races against players who exist only on this device.
class RaceAtHome : public testing::Test
{
protected:
    RaceAtHome()
    {
        Game.GivePet();
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(13);
        EXPECT_TRUE(Game.ComeHome());
        // Lies on top of the home's services and replaces only the races, so it can be made only
        // once ComeHome has succeeded.
        _services.emplace([this](Engine::ContainerBuilder& builder)
                          { builder.Instance(Races).As<IOnlineEventManager>(); },
                          &Game.Home().Services);
    }

    // What else happens there changes with the day.
    void HideHome()
    {
        for (const char* part : {"Yard/World", "Effects", "Screens"})
            Game.Home().Scene.FindPath(part)->SetActive(false);
    }

    template <class View>
    View& Open(const std::string& path, Engine::Object& parent)
    {
        // Comes before Instantiate, so that the new view finds the known races.
        parent.SetServices(*_services);
        Engine::Object& made =
            parent.Stage().Instantiate(Game.Get<Engine::Assets>().Get<Engine::Template>(path), parent);
        return made.Get<View>();
    }

    // How many levels each has won. The player has the index that is named; the others have cats and dogs.
    std::vector<Online::LeaderboardEntry> Racers(const std::vector<int>& scores, int player)
    {
        std::vector<Online::LeaderboardEntry> entries;
        for (int index = 0; const int score : scores)
        {
            // Index 0 gives -3100 and index 1 gives -4200, so no two strangers share an id. The
            // index is used here before the next line raises it.
            const int stranger = -1000 * (index + 3) - (index % 2 == 0 ? 100 : 200);
            // An index outside the list, such as -1, leaves the player out of the race.
            const bool isPlayer = index++ == player;
            entries.push_back({.userId = isPlayer ? Player() : stranger, .score = score});
        }
        return entries;
    }
    std::int64_t Player() { return Game.Get<IUserProfileManager>().LocalUserId(); }

    void Expect(const std::string& picture)
    {
        Engine::ExpectGoldenShapes(
            Game.Root->Stage(), Renderer, [this] { Game.Step(60); },
            "tests/events/races/golden/" + picture + ".png");
    }

    PlayedGame Game;
    KnownRaces Races;
    // Members are made in the order in which they stand, so the video driver is chosen before
    // Window opens. The last argument, 0, keeps a driver that the environment already names.
    const int Offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Engine::Window Window{{.FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer Renderer;

private:
    // Stands last and is therefore destroyed first, while the Game and the Races it refers to
    // still exist.
    std::optional<Engine::Scope> _services;
};

} // namespace Vorsk::Shared
