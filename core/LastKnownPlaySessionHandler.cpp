#include "core/LastKnownPlaySessionHandler.h"

#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "engine/base/ParseNumber.h"

#include <chrono>
#include <string>

namespace Vorsk::Core
{

namespace
{

constexpr const char* totalPlaySessionKey = "TotalPlaySessionKey";
constexpr const char* lastKnownSessionKey = "LastKnownSessionKey";

} // namespace

LastKnownPlaySessionHandler::LastKnownPlaySessionHandler(IKeyValueStore& preferences,
                                                         const IDateTimeProvider& dateTimeProvider)
    : _preferences(preferences)
    , _dateTimeProvider(dateTimeProvider)
    , _cachedTimestamp(
          Engine::ParseNumber<std::int64_t>(preferences.GetString(lastKnownSessionKey, "0")).value_or(0))
{
    _preferences.SetInt(totalPlaySessionKey, GetTotalPlaySession() + 1);
}

std::int32_t LastKnownPlaySessionHandler::GetTotalPlaySession() const
{
    return _preferences.GetInt(totalPlaySessionKey, 0);
}

void LastKnownPlaySessionHandler::UpdateToNow()
{
    _preferences.SetString(lastKnownSessionKey, std::to_string(Now()));
}

Engine::DateTime::Duration LastKnownPlaySessionHandler::GetTimeFromLastKnownSession() const
{
    return std::chrono::seconds(Now() - _cachedTimestamp);
}

std::int64_t LastKnownPlaySessionHandler::Now() const
{
    return _dateTimeProvider.UtcNow().UnixMilliseconds() / 1000;
}

} // namespace Vorsk::Core
