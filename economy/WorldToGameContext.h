#pragma once

#include "online/PlayerRecords.h"
#include "switcher/board/GridItemType.h"

#include <cstdint>
#include <optional>
#include <set>

namespace Vorsk::Shared
{

// What a level gets from the world.
struct WorldToGameContext
{
    bool EndOfContent = false;
    std::optional<Online::UserProfile> SaveLureTarget = {}; // whose pet is rescued or lured
    std::int64_t GameRoundId = 0;
    std::int32_t Multiplier = 0;
    std::set<Switcher::GridItemType> PreGameBoosters = {};
    std::set<Switcher::GridItemType> WinStreakBoosters = {};
    std::set<Switcher::GridColor> CousinsAvailable = {};
};

} // namespace Vorsk::Shared
