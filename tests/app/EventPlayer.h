#pragma once

#include "app/PlayerInLevel.h"
#include "engine/stage/GoldenShapes.h"
#include "engine/stage/window/Window.h"
#include "events/OnlineEventRecords.h"

#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// A player who has heard of an event before the connection was lost.
class EventPlayer : public PlayerInLevel
{
protected:
    // With pictures in this folder.
    explicit EventPlayer(std::string pictures)
        : _pictures(std::move(pictures))
    {
    }

    static constexpr std::int64_t Stranger = -7200; // made up, with a dog

    // It began an hour ago and runs for two days.
    void Offer(Online::PluginId plugin, OnlineEventInfo info)
    {
        using namespace std::chrono_literals;
        Stored<Online::PluginClientState>().state[plugin] = {.id = info.eventId};
        info.eventIdType = plugin;
        info.startTime = Game.Clock.UtcNow() - 1h;
        info.eventEndTime = Game.Clock.UtcNow() + 48h;
        info.isActive = true;
        Stored<std::vector<OnlineEventInfo>>().push_back(std::move(info));
    }
    template <class T>
    T& Stored()
    {
        return Game.Get<IMutableStorage<T>>().Data();
    }

    void Look(const std::string& name)
    {
        Engine::ExpectGoldenShapes(
            Game.Root->Stage(), _renderer, [this] { Game.Step(); }, _pictures + "/" + name + ".png");
    }
    // The screen has this size from then on.
    Engine::Texture TakePicture(Engine::Vec2f screen)
    {
        return Engine::ShowShapes(Game.Root->Stage(), _renderer, {&screen, 1}, [this] { Game.Step(); });
    }

private:
    const std::string _pictures;
    const int _offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Engine::Window _window{{.FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer _renderer;
};

} // namespace Vorsk::Shared
