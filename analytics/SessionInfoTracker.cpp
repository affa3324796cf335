/*
 * Reports a session twice over: as an analytics event with facts about the device, and as a call
 * to the backend. This happens once on construction and again whenever the session provider
 * announces a new session. The backend call runs as a task in _tasks, so nobody waits for it.
 * AppStart stands apart and reports once for each tracker.
 */
#include "analytics/SessionInfoTracker.h"

#include "analytics/events/ISessionIdProvider.h"
#include "analytics/events/PlayerLifecycle.h"
#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "engine/base/Notifications.h"
#include "online/IRPCHandler.h"

#include <utility>

namespace Vorsk::Shared
{

SessionInfoTracker::SessionInfoTracker(Dorvik::Events::PlayerLifecycle& playerLifecycleTracking,
                                       const ISessionDetails& details, const Engine::IDevice& device,
                                       const Engine::IApplication& application,
                                       const Engine::INotificationDevice& notifications,
                                       Dorvik::Client::ISessionIdProvider& sessions,
                                       Online::IRPCHandler& rpcHandler,
                                       Online::IConnectionHandler& connectionHandler)
    : _playerLifecycleTracking(playerLifecycleTracking)
    , _details(details)
    , _device(device)
    , _application(application)
    , _notifications(notifications)
    , _sessions(sessions)
    , _rpcHandler(rpcHandler)
    , _connectionHandler(connectionHandler)
    , _sessionChanged(sessions.SessionChangeCallback().Connect([this](std::int64_t) { SessionInfo(); }))
{
    // Needed for the first session, which the provider draws without an event. It belongs in the
    // body, when _tasks, the last member, has been built.
    SessionInfo();
}

void SessionInfoTracker::AppStart(std::int64_t loadDuration)
{
    // Sets the flag and reads its old value in one step, so only the first call gets past.
    if (std::exchange(_hasTracked, true))
        return;
    _playerLifecycleTracking.AppStart2(loadDuration);
    // Anything but Allowed is reported as no permission.
    _playerLifecycleTracking.NotificationInfo(_notifications.Permission() ==
                                              Engine::NotificationPermission::Allowed);
}

void SessionInfoTracker::SessionInfo()
{
    const Engine::DeviceFacts device = _device.Facts();
    const std::string model = _application.DeviceModel();
    // The model is passed for two fields in a row, so mind the order of the arguments.
    _playerLifecycleTracking.SessionInfo2(_details.Language(), _details.DeviceTier(), device.Brand, model,
                                          model, device.Platform, device.OperatingSystem,
                                          _application.Version());
    _tasks.Start(SessionStartAsync());
}

Engine::Task<> SessionInfoTracker::SessionStartAsync()
{
    const auto& sessionStart = _rpcHandler.TrackingService.SessionStart;
    if (!(co_await sessionStart({_sessions.GetSession()})).HasError())
        co_return;
    // Once more, with whatever session it is by then.
    co_await _connectionHandler.OnConnected;
    // The last attempt: its result is dropped, and a second failure is not repeated.
    co_await sessionStart({_sessions.GetSession()});
}

} // namespace Vorsk::Shared
