#pragma once

#include "engine/base/FrameClock.h"
#include "scenes/SceneLoader.h"

namespace Vorsk::Shared
{

// Asks for consent once, gives the sign-in a short head start, and sends a new player into the first level
// and everybody else home.
class StartScene final : public IScene
{
public:
    explicit StartScene(Engine::Scope& app)
        : _app(app)
    {
    }

    void Start() override { _tasks.Start(StartAsync()); }

private:
    using Time = Engine::FrameClock::Duration;

    Engine::Task<> StartAsync();
    Engine::Task<> AskForConsentAsync();
    Engine::Task<> SignInAsync(Time end);
    Engine::Task<> CheckVersionAsync(Time end);

    Engine::Scope& _app;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
