#pragma once

#include <cstdint>

namespace Vorsk::World
{

// The pages of home from left to right.
enum class MetaScreenId : std::int32_t
{
    Shop = 0,
    Missions = 1,
    Home = 2,
    Social = 3,
    Alerts = 4
};
inline constexpr int MetaScreenCount = 5;

} // namespace Vorsk::World
