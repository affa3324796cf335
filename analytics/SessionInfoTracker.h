#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <cstdint>
#include <string>

namespace Engine
{
class IApplication;
class IDevice;
class INotificationDevice;
} // namespace Engine

namespace Vorsk::Dorvik::Client
{
class ISessionIdProvider;
}

namespace Vorsk::Dorvik::Events
{
class PlayerLifecycle;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class IRPCHandler;
} // namespace Online

// What the report of a session asks of the screen's side of the game.
class ISessionDetails
{
public:
    virtual ~ISessionDetails() = default;

    // Of the game's texts, such as "de".
    virtual std::string Language() const = 0;
    // "Low" or "Standard".
    virtual std::string DeviceTier() const = 0;
};

// Reports each session to the analytics and to the backend, and each run how long its start took.
class SessionInfoTracker
{
public:
    SessionInfoTracker(Dorvik::Events::PlayerLifecycle& playerLifecycleTracking,
                       const ISessionDetails& details, const Engine::IDevice& device,
                       const Engine::IApplication& application,
                       const Engine::INotificationDevice& notifications,
                       Dorvik::Client::ISessionIdProvider& sessions, Online::IRPCHandler& rpcHandler,
                       Online::IConnectionHandler& connectionHandler);

    // For whichever scene is ready first; later calls do nothing. In milliseconds.
    void AppStart(std::int64_t loadDuration);

private:
    void SessionInfo();
    Engine::Task<> SessionStartAsync();

    Dorvik::Events::PlayerLifecycle& _playerLifecycleTracking;
    const ISessionDetails& _details;
    const Engine::IDevice& _device;
    const Engine::IApplication& _application;
    const Engine::INotificationDevice& _notifications;
    Dorvik::Client::ISessionIdProvider& _sessions;
    Online::IRPCHandler& _rpcHandler;
    Online::IConnectionHandler& _connectionHandler;
    bool _hasTracked = false;
    Engine::Connection _sessionChanged;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
