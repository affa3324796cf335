#pragma once

#include "core/DateTimeProvider.h"

#include <chrono>

namespace Vorsk::Core
{

// After an empty battery a clock begins in 1970. What it says then must not end anything that the player
// owns.
inline bool HasLostTime(const IDateTimeProvider& dates)
{
    return dates.UtcNow().Date().year() <= std::chrono::year(1970);
}

} // namespace Vorsk::Core
