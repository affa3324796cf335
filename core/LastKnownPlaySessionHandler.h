#pragma once

#include "engine/base/DateTime.h"

#include <cstdint>

namespace Vorsk::Core
{

class IDateTimeProvider;
class IKeyValueStore;

// How often the game has been started, and when the player last left it.
class LastKnownPlaySessionHandler
{
public:
    // Counts this start, and remembers when the player left before it.
    LastKnownPlaySessionHandler(IKeyValueStore& preferences, const IDateTimeProvider& dateTimeProvider);

    std::int32_t GetTotalPlaySession() const;
    // The player leaves.
    void UpdateToNow();
    // Since the player left an earlier run; since 1970 when there was none.
    Engine::DateTime::Duration GetTimeFromLastKnownSession() const;
    // He has been welcomed back, so it counts from now on.
    void Welcome() { _cachedTimestamp = Now(); }

private:
    std::int64_t Now() const;

    IKeyValueStore& _preferences;
    const IDateTimeProvider& _dateTimeProvider;
    std::int64_t _cachedTimestamp; // in seconds
};

} // namespace Vorsk::Core
