#pragma once

#include "engine/base/DateTime.h"

#include <chrono>

namespace Vorsk::Shared
{

// The first period of every event began then. A clock that stands before it is wrong, as after an empty
// battery, and ends or begins no period of events, missions or yard.
inline const Engine::DateTime eventEpochStart(std::chrono::year_month_day{std::chrono::year(2024) / 1 / 1},
                                              {});

} // namespace Vorsk::Shared
