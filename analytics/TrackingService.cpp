/*
 * Stands between the game and the analytics client. Submit passes events on to the client, which
 * calls back for those it has journaled; the callback puts them in _journaled under the mutex, and
 * Tick hands them to the listeners. When analytics are off or the client fails to start, _dorvik
 * stays null and Submit drops what it gets.
 */
#include "analytics/TrackingService.h"

#include "analytics/client/Dorvik.h"
#include "core/Debug.h"
#include "engine/base/Files.h"
#include "online/ISignInService.h"
#include "online/OnlineEnvironment.h"

#include <exception>
#include <utility>

namespace Vorsk::Shared
{

TrackingService::TrackingService(const AnalyticsSettings& settings,
                                 const Online::OnlineEnvironment& environment,
                                 Online::ISignInService& signInService,
                                 Dorvik::Client::ISessionIdProvider& sessions, Engine::Network& network,
                                 const Engine::IClock& clock)
    : _http(network)
{
    if (!settings.enabled || environment.DorvikEndpoint.empty())
    {
        Debug::Log("Nothing is reported to the analytics.");
        return;
    }
    try
    {
        _dorvik = std::make_unique<Dorvik::Client::Dorvik>(
            Dorvik::Client::DorvikConfiguration{
                .ApplicationId = 13,
                .User = signInService.IsSignedIn() ? signInService.UserId() : 0,
                .Backend = {.Endpoint = environment.DorvikEndpoint,
                            .AuthorizationToken = environment.DorvikAuthToken},
                .StorageLocation = Engine::UserDataFolder() / "tracking"},
            sessions, [this](Engine::HttpRequest request) { return _http.Send(std::move(request)); }, clock,
            [this](const Dorvik::Client::RawEvent& event)
            {
                const std::lock_guard lock(_mutex);
                _journaled.push_back(event);
            });
    }
    catch (...)
    {
        // Such as a full disk, which is no reason not to play.
        Debug::LogException(std::current_exception());
        // Leaves before the sign-in event is connected, because that handler uses _dorvik without
        // checking it for null.
        return;
    }
    _signedIn = signInService.OnNewSignIn.Connect([this, &signInService](bool, bool)
                                                  { _dorvik->SetUser(signInService.UserId()); });
}

TrackingService::~TrackingService()
{
    // Closed while _dorvik still exists. The members then go in reverse order of declaration, the
    // client before _http, the mutex and the list that its callbacks use.
    _http.Close();
}

void TrackingService::Submit(std::int64_t id, std::int32_t priority, std::string group,
                             Dorvik::Client::Fields fields)
{
    if (_dorvik)
        _dorvik->Submit(id, priority, std::move(group), std::move(fields));
}

Engine::Connection TrackingService::Add(std::function<void(const Dorvik::Client::RawEvent&)> dispatcher)
{
    return _eventJournaled.Connect(std::move(dispatcher));
}

void TrackingService::Tick()
{
    std::vector<Dorvik::Client::RawEvent> journaled;
    {
        // The lock covers only the swap. Listeners run without it, so one that submits another
        // event can't block on this mutex, and the client can go on adding.
        const std::lock_guard lock(_mutex);
        journaled.swap(_journaled);
    }
    for (const Dorvik::Client::RawEvent& event : journaled)
    {
        // Caught for each event, so a listener that throws doesn't cost the later events their
        // turn.
        try
        {
            _eventJournaled.Raise(event);
        }
        catch (...)
        {
            Debug::LogException(std::current_exception());
        }
    }
}

} // namespace Vorsk::Shared
