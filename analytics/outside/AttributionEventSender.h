#pragma once

#include "analytics/outside/IAttributionSdk.h"
#include "engine/base/Event.h"

namespace Vorsk::Dorvik::Client
{
struct RawEvent;
}

namespace Vorsk::Dorvik::Events
{
class PlayerLifecycle;
}

namespace Vorsk::Shared
{

struct AnalyticsSettings;
class IEventDispatcherHandler;

namespace Online
{
class IConnectionHandler;
class ISignInService;
} // namespace Online

// Tells the attribution service how players fare whom its adverts brought: levels, the tutorial, purchases.
// In return it tells the analytics where the player came from.
class AttributionEventSender
{
public:
    AttributionEventSender(IAttributionSdk& sdk, const AnalyticsSettings& settings,
                           Dorvik::Events::PlayerLifecycle& playerTracking, IEventDispatcherHandler& handler,
                           const Online::ISignInService& signInService,
                           const Online::IConnectionHandler& connectionHandler);

private:
    void Init();
    void SendEvent(const Dorvik::Client::RawEvent& event);
    void SendLevelEnd(const Dorvik::Client::RawEvent& event);
    void ReportInstallation(const IAttributionSdk::Values& data);

    IAttributionSdk& _sdk;
    const AnalyticsSettings& _settings;
    Dorvik::Events::PlayerLifecycle& _playerTracking;
    const Online::ISignInService& _signInService;
    bool _hasInit = false;
    Engine::Connection _eventJournaled;
    Engine::Connection _connected;
    Engine::Connection _dataReceived;
    Engine::Connection _dataFailed;
};

} // namespace Vorsk::Shared
