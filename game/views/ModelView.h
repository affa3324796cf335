#pragma once

#include "engine/base/Event.h"
#include "engine/base/Guard.h"
#include "engine/stage/Component.h"

#include <utility>
#include <vector>

namespace Engine
{
class Object;
class Tween;
} // namespace Engine

namespace Vorsk::Game
{

// Tells a view what happens in the level. That comes in the middle of a tick, which no picture may stop: an
// error is logged and ends only the reaction.
template <class... Args, class Handler>
Engine::Connection ConnectView(const Engine::Event<Args...>& event, Handler handler)
{
    return event.Connect([handler = std::move(handler)](Args... args) mutable
                         { Engine::Guard([&] { handler(args...); }); });
}

// A view that hears what happens in the level until it is gone.
class ModelView : public Engine::Component
{
public:
    void OnDestroy() final { _connections.clear(); }

protected:
    template <class... Args, class Handler>
    void Listen(const Engine::Event<Args...>& event, Handler handler)
    {
        Keep(ConnectView(event, std::move(handler)));
    }
    void Keep(Engine::Connection connection) { _connections.push_back(std::move(connection)); }
    void StopListening() { _connections.clear(); }

    // What is hit away swells a little and shrinks to nothing, under its debris.
    static constexpr float ShrinkingSeconds = 0.16f;
    static Engine::Tween ShrinkAway(Engine::Object& visual);

private:
    std::vector<Engine::Connection> _connections;
};

} // namespace Vorsk::Game
