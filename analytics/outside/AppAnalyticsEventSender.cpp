/*
 * Listens to events from the dispatcher handler and passes a few of them on to the app-analytics
 * SDK under its standard names. SendEvent chooses by the event's number and reads the values by
 * name; other events are dropped.
 */
#include "analytics/outside/AppAnalyticsEventSender.h"

#include "analytics/IEventDispatcherHandler.h"
#include "analytics/outside/IAppAnalyticsSdk.h"
#include "analytics/outside/ReportedEvent.h"

namespace Vorsk::Shared
{

using Dorvik::Client::RawEvent;

// The handler captures this, so the object must stay at its address while the connection lasts.
AppAnalyticsEventSender::AppAnalyticsEventSender(IAppAnalyticsSdk& sdk, IEventDispatcherHandler& handler)
    : _sdk(sdk)
    , _eventJournaled(handler.Add([this](const RawEvent& event) { SendEvent(event); }))
{
}

void AppAnalyticsEventSender::SendEvent(const RawEvent& event)
{
    using namespace ReportedEvent;
    using enum StandardParameter;

    // Levels of the endless play behind the last one don't count.
    const auto level = Number(event, "progressContext") == 0 ? Number(event, "levelNumber") : std::nullopt;
    switch (event.id)
    {
    // Only the first and the last step count; the steps between them send nothing.
    case TutorialFunnel:
        if (Number(event, "stepId") == LastTutorialStep)
            _sdk.LogEvent(StandardEvent::TutorialComplete, {});
        else if (Number(event, "stepId") == 0)
            _sdk.LogEvent(StandardEvent::TutorialBegin, {});
        break;
    case LevelStart2:
        if (level)
            _sdk.LogEvent(StandardEvent::LevelStart, {{LevelName, *level}});
        break;
    case LevelEnd2:
        // Reason 0 is a success; another reason, or none at all, gives "false".
        if (level)
            _sdk.LogEvent(
                StandardEvent::LevelEnd,
                {{LevelName, *level}, {Success, Number(event, "levelEndReason") == 0 ? "true" : "false"}});
        break;
    case PurchaseCompleted:
    {
        // A purchase goes out only if all four values are there, so one missing value drops it
        // whole.
        const auto price = Number<double>(event, "localizedPrice");
        const auto currency = Text(event, "currency");
        const auto product = Text(event, "storeSpecificId");
        const auto transaction = Text(event, "transactionId");
        if (price && currency && product && transaction)
            _sdk.LogEvent(
                StandardEvent::Purchase,
                {{Currency, *currency}, {Value, *price}, {TransactionId, *transaction}, {Items, *product}});
        break;
    }
    default:
        break;
    }
}

} // namespace Vorsk::Shared
