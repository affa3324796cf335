/*
 * Asks the backend for release data, compares its minimum version with a given one, and can send
 * the player to the store. IsUpdateRequiredAsync goes through GetReleaseInfo and hands what
 * arrived to the cache before it compares. It doesn't start the update itself: that is
 * UpdateAsync, which shows the popup, waits for it and then goes to the store. A failed request or
 * an unreadable body becomes an error result and counts as no update required.
 */
#include "online/VersionUpdateService.h"

#include "analytics/events/Meta.h"
#include "engine/base/Application.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "online/HttpExchange.h"
#include "online/OnlineEnvironment.h"
#include "online/ReleaseMetaDataCache.h"

#include <boost/regex.hpp>

#include <cstdint>
#include <exception>
#include <optional>
#include <tuple>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{

// The first three numbers with one character between them; text may stand around them.
std::optional<Version> GetVersion(const std::string& text)
{
    // Searched for, not matched as a whole, so "v2.14.3-beta" gives 2, 14 and 3. Static, so the
    // pattern is compiled once.
    static const boost::regex pattern("(\\d+).(\\d+).(\\d+)");
    boost::smatch match;
    if (!boost::regex_search(text, match, pattern))
        return {};

    // Digits alone don't promise a number that fits 32 bits, and one part that can't be read
    // discards the whole version.
    const auto major = Engine::ParseNumber<std::int32_t>(match.str(1));
    const auto minor = Engine::ParseNumber<std::int32_t>(match.str(2));
    const auto patch = Engine::ParseNumber<std::int32_t>(match.str(3));
    if (!major || !minor || !patch)
        return {};
    return Version{*major, *minor, *patch};
}

bool IsLessThan(const Version& a, const Version& b)
{
    // The first part that differs decides, and as a number: 1.9.7 is less than 1.10.0.
    return std::tie(a.major, a.minor, a.patch) < std::tie(b.major, b.minor, b.patch);
}

} // namespace

VersionUpdateService::VersionUpdateService(const OnlineEnvironment& environment,
                                           const OnlineSettings& settings, IUpdateGamePopup& popup,
                                           Dorvik::Events::Meta& metaTracking,
                                           ReleaseMetaDataCache& metaDataCache, Engine::IHttpClient& http,
                                           Engine::IApplication& application, Engine::FrameClock& clock)
    : _environment(environment)
    , _settings(settings)
    , _popup(popup)
    , _metaTracking(metaTracking)
    , _metaDataCache(metaDataCache)
    , _http(http)
    , _application(application)
    , _clock(clock)
{
}

Engine::Task<Result<ReleaseMetadata>> VersionUpdateService::GetReleaseInfo()
{
    const Engine::HttpResponse answer =
        co_await SendInTimeAsync(_http, _clock, {.Url = _environment.ReleaseInfoUrl});
    if (answer.HasError())
        co_return Result<ReleaseMetadata>::Error(answer.Error);
    try
    {
        // Read as an optional, so a result without an error can still hold no value;
        // IsUpdateRequiredAsync therefore tests Value.
        co_return Result<ReleaseMetadata>{Engine::FromJson<std::optional<ReleaseMetadata>>(answer.Body), {}};
    }
    catch (...)
    {
        co_return Result<ReleaseMetadata>::Error(Engine::Describe(std::current_exception()));
    }
}

Engine::Task<bool> VersionUpdateService::IsUpdateRequiredAsync(std::string currentVersion)
{
    const Result<ReleaseMetadata> release = co_await GetReleaseInfo();
    if (!release.Value)
        co_return false;
    _metaDataCache.NewDataReceived(*release.Value);
    const std::optional<Version> current = GetVersion(currentVersion);
    // A version equal to the minimum may go on. An unreadable current version or a missing minimum
    // forces nobody.
    co_return (current && release.Value->minimum && IsLessThan(*current, *release.Value->minimum));
}

Engine::Task<> VersionUpdateService::UpdateAsync()
{
    co_await _clock.NextFrame();
    _metaTracking.UiInteraction("ForcedUpdate", "Opened");
    co_await _popup.ShowAsync();
    RedirectToAppStore();
}

void VersionUpdateService::RedirectToAppStore()
{
    if (_application.OpenLink(_settings.StoreLink())) // or the player could neither update nor play
        _application.Quit();
}

} // namespace Vorsk::Shared::Online
