#pragma once

#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// How the player took it when he was asked to rate the game.
struct RateUsData
{
    Engine::DateTime LastTimeShowed = Engine::DateTime::FromUnixMilliseconds(0);
    bool hasPressedRateUs = false;
    std::int32_t timeDeclined = 0;
};
BOOST_DESCRIBE_STRUCT(RateUsData, (), (LastTimeShowed, hasPressedRateUs, timeDeclined))

} // namespace Vorsk::Shared
