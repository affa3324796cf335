#pragma once

#include "engine/base/Task.h"

namespace Engine
{
class IApplication;
class IGameServices;
} // namespace Engine

namespace Vorsk::Shared
{

// Starts the platform's game services. The game goes on without them.
class GameServicesInit
{
public:
    GameServicesInit(Engine::IGameServices& services, const Engine::IApplication& application)
        : _services(services)
        , _application(application)
    {
    }

    // Never fails.
    Engine::Task<> StartAsync();

private:
    Engine::IGameServices& _services;
    const Engine::IApplication& _application;
};

} // namespace Vorsk::Shared
