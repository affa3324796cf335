#pragma once

#include "economy/Consumables.h"
#include "engine/base/Errors.h"

#include <cstdint>

// What lives and boosters cost in coins. More moves get dearer each time: StaggeredEgpSettings.
namespace Vorsk::Shared::CoinPrices
{

inline constexpr std::int32_t AllLives = 900;

// For three of them: boosters aren't sold singly.
constexpr std::int32_t GetBoosters(Consumable booster)
{
    switch (booster)
    {
    case Consumable::PreGameBooster1:
        return 900;
    case Consumable::PreGameBooster2:
        return 1500;
    case Consumable::PreGameBooster3:
    case Consumable::InGameBooster1:
    case Consumable::InGameBooster4:
        return 1900;
    case Consumable::InGameBooster2:
    case Consumable::InGameBooster3:
        return 3900;
    default:
        throw Engine::ArgumentError("This booster can't be bought.");
    }
}

} // namespace Vorsk::Shared::CoinPrices
