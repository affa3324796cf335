#pragma once

#include <cstdint>

namespace Vorsk::Tests
{

// When tests begin, also for their game server: 2027-01-17 at eight (UTC), in Unix milliseconds. Events and
// missions change with the day, so all tests have the same one, whose events have just begun.
constexpr std::int64_t FirstMorning = 1'800'172'800'000;

} // namespace Vorsk::Tests
