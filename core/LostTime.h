#pragma once

#include "core/DateTimeProvider.h"

#include <chrono>

namespace Vorsk::Core
{

// The first period of every event began then, and nobody has played before.
inline const Engine::DateTime gameEpoch(std::chrono::year_month_day{std::chrono::year(2024) / 1 / 1}, {});

// After an empty battery a clock begins years ago. What it says then must not end anything that the player
// owns, and ends or begins no period of events, missions or yard.
inline bool HasLostTime(const IDateTimeProvider& dates)
{
    return dates.UtcNow() < gameEpoch;
}

} // namespace Vorsk::Core
