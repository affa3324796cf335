#pragma once

#include <cstdint>

namespace Vorsk::Shared
{

// Who plays the levels in which order. AbTestingHandler draws it for each player.
enum class AbTestGroup : std::int32_t
{
    None = 0,
    Control = 1,
    GroupA = 2,
    GroupB = 3,
    GroupC = 4
};

inline constexpr auto AbTestingGroupPrefKey = "ABTestingGroupPrefKey";

} // namespace Vorsk::Shared
