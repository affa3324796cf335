#pragma once

#include "economy/Consumables.h"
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
    std::int32_t Level = 0; // that the player was made ready for; 0 stands for whichever comes
    bool EndOfContent = false;
    std::optional<Online::UserProfile> SaveLureTarget = {}; // whose pet is rescued or lured
    std::int64_t GameRoundId = 0;
    std::int32_t Multiplier = 0;         // as the analytics count it
    std::int32_t PromisedMultiplier = 1; // what the level counts at least
    bool HasInfiniteLife = false;        // so that no life was taken
    std::set<Switcher::GridItemType> PreGameBoosters = {};
    std::set<Switcher::GridItemType> WinStreakBoosters = {};
    // Whose pieces come in party dress. Nothing in the game uses this: no event fills it.
    std::set<Switcher::GridColor> CousinsAvailable = {};

    // The player takes a booster into the level, or leaves it at home after all.
    void TogglePreGameBooster(Consumable booster)
    {
        const auto [place, isNew] = PreGameBoosters.insert(GetPowerUpFromPregameBooster(booster));
        if (!isNew)
            PreGameBoosters.erase(place);
    }
};

} // namespace Vorsk::Shared
