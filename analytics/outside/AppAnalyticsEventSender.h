#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Dorvik::Client
{
struct RawEvent;
}

namespace Vorsk::Shared
{

class IAppAnalyticsSdk;
class IEventDispatcherHandler;

// Tells the app-analytics service of levels, the tutorial and purchases.
class AppAnalyticsEventSender
{
public:
    AppAnalyticsEventSender(IAppAnalyticsSdk& sdk, IEventDispatcherHandler& handler);

private:
    void SendEvent(const Dorvik::Client::RawEvent& event);

    IAppAnalyticsSdk& _sdk;
    Engine::Connection _eventJournaled;
};

} // namespace Vorsk::Shared
