/*
 * Links the game with the attribution SDK in both directions. Events from the dispatcher handler
 * go out through SendEvent, which picks a few by number and renames their values, and installation
 * data comes back through ReportInstallation into the player's analytics. The SDK itself is
 * started by Init when the first connection is made.
 */
#include "analytics/outside/AttributionEventSender.h"

#include "analytics/TrackingService.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/outside/ReportedEvent.h"
#include "core/Debug.h"
#include "engine/base/DateTime.h"
#include "engine/base/ParseNumber.h"
#include "online/ISignInService.h"

#include <boost/algorithm/string/predicate.hpp>

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

using Dorvik::Client::RawEvent;

namespace
{

// In milliseconds. The date is taken as universal time, whatever it says of its zone; 0 for none.
std::int64_t InstallTime(std::string text)
{
    // Brings the text into the form with a T between day and time, then cuts it at the first Z or
    // plus sign. A time of 10:00:00+0200 is thus parsed as 10:00:00; with neither sign the whole
    // text is kept.
    std::ranges::replace(text, ' ', 'T');
    const auto time = Engine::DateTime::Parse(text.substr(0, text.find_first_of("Z+")));
    return time ? time->UnixMilliseconds() : 0;
}

} // namespace

// The connections come last among the fields, after _hasInit and the references, so whatever a
// handler uses is set before it can be called. A failed request for conversion data is only
// logged.
AttributionEventSender::AttributionEventSender(IAttributionSdk& sdk, const AnalyticsSettings& settings,
                                               Dorvik::Events::PlayerLifecycle& playerTracking,
                                               IEventDispatcherHandler& handler,
                                               const Online::ISignInService& signInService,
                                               const Online::IConnectionHandler& connectionHandler)
    : _sdk(sdk)
    , _settings(settings)
    , _playerTracking(playerTracking)
    , _signInService(signInService)
    , _eventJournaled(handler.Add([this](const RawEvent& event) { SendEvent(event); }))
    , _connected(connectionHandler.OnConnected.Connect([this] { Init(); }))
    , _dataReceived(sdk.ConversionDataReceived().Connect([this](const IAttributionSdk::Values& data)
                                                         { ReportInstallation(data); }))
    , _dataFailed(
          sdk.ConversionDataFailed().Connect([](const std::string& error) { Debug::LogError(error); }))
{
}

void AttributionEventSender::Init()
{
    // OnConnected may fire again after a reconnect. The exchange yields false the first time and
    // true from then on, so the SDK is started once.
    if (std::exchange(_hasInit, true))
        return;
    // The user id comes from the sign-in service, which is why this waits for a connection. It is
    // set again after Initialize, ahead of Start.
    _sdk.SetCustomerUserId(std::to_string(_signInService.UserId()));
    _sdk.Initialize(_settings.AttributionKey);
    _sdk.SetCustomerUserId(std::to_string(_signInService.UserId()));
    _sdk.Start();
}

void AttributionEventSender::SendEvent(const RawEvent& event)
{
    using namespace ReportedEvent;
    switch (event.id)
    {
    case UiInteraction:
    {
        // A missing name equals neither text, so nothing is sent.
        const auto name = Text(event, "interactionName");
        if (name == "AvatarNameChanged")
            _sdk.SendEvent("avatar_name_changed", {});
        else if (name == "PetNameChanged")
            _sdk.SendEvent("pet_name_changed", {});
        break;
    }
    case TutorialFunnel:
        if (Number(event, "stepId") == LastTutorialStep)
            _sdk.SendEvent("af_tutorial_completion", {{"af_tutorial_id", Text(event, "stepId")},
                                                      {"af_content", Text(event, "stepName")},
                                                      {"af_success", "true"}});
        break;
    // Unlike the app-analytics sender, this one sends the purchase even when values are missing.
    case PurchaseCompleted:
        _sdk.SendEvent("af_purchase", {{"af_revenue", Text(event, "localizedPrice")},
                                       {"af_currency", Text(event, "currency")},
                                       {"af_quantity", "1"},
                                       {"af_content_id", Text(event, "storeSpecificId")},
                                       {"af_order_id", Text(event, "transactionId")},
                                       {"af_receipt_id", std::nullopt}});
        break;
    // Levels that ended for a reason other than 0 are not reported.
    case LevelEnd2:
        if (Number(event, "levelEndReason") == 0)
            SendLevelEnd(event);
        break;
    default:
        break;
    }
}

void AttributionEventSender::SendLevelEnd(const RawEvent& event)
{
    using namespace ReportedEvent;
    // This goes out for every level won, whatever its progressContext; the milestone below is
    // stricter.
    _sdk.SendEvent("af_level_achieved", {{"af_level", Text(event, "levelNumber")}, {"af_score", "1"}});
    const auto level = Number(event, "levelNumber");
    // Each tenth level up to 400 has an event of its own: 120 sends "level_120_achieved", while
    // 125 and 410 send none.
    const bool isMilestone = level && *level <= 400 && *level % 10 == 0;
    if (isMilestone && Number(event, "progressContext") == 0)
        _sdk.SendEvent("level_" + std::to_string(*level) + "_achieved", {});
}

void AttributionEventSender::ReportInstallation(const IAttributionSdk::Values& data)
{
    // A missing key and a key without a value both become an empty text, so the code below needs
    // no checks.
    const auto text = [&](const char* name)
    {
        const auto found = data.find(name);
        return found == data.end() ? std::string() : found->second.value_or("");
    };
    const auto isTrue = [&](const char* name) { return boost::algorithm::iequals(text(name), "true"); };
    // Case doesn't matter: "Non-organic" becomes 2, "Organic" becomes 1 and anything else, a
    // missing status included, 0.
    const std::string status = text("af_status");
    // The flags arrive as 1 or 0, and a cost that can't be parsed counts as 0.
    _playerTracking.AttributionInfo2(
        text("advertising_id"), text("campaign_id"), text("campaign"), text("media_source"),
        isTrue("is_first_launch"), InstallTime(text("install_time")),
        boost::algorithm::iequals(status, "non-organic") ? 2 : boost::algorithm::iequals(status, "organic"),
        Engine::ParseNumber<std::int64_t>(text("cost_cents_USD")).value_or(0), isTrue("is_retargeting"),
        _sdk.DeviceId());
}

} // namespace Vorsk::Shared
