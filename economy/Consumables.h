#pragma once

#include "engine/base/DateTime.h"
#include "online/ProgressRecords.h"
#include "switcher/board/GridItemType.h"
#include "switcher/simulation/InGameBoosterHandle.h"

#include <array>
#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

using Online::Consumable;

// A number of something, or some time of it: an hour of lives without end.
struct ConsumableAmount
{
    using TimeSpan = Engine::DateTime::Duration;

    ConsumableAmount(Vorsk::Shared::Consumable consumable, std::int32_t amount)
        : Consumable(consumable)
        , Amount(amount)
    {
    }
    ConsumableAmount(Vorsk::Shared::Consumable consumable, TimeSpan duration)
        : Consumable(consumable)
        , Duration(duration)
    {
    }

    Vorsk::Shared::Consumable Consumable;
    std::int32_t Amount = 0;
    TimeSpan Duration{}; // 0 for a number

    bool operator==(const ConsumableAmount&) const = default;
};

// "Consumable: Coin, Amount: 50"
std::string ToString(const ConsumableAmount& amount);

namespace CurrencyGroup
{

inline constexpr std::array PreGameBoosters = {Consumable::PreGameBooster1, Consumable::PreGameBooster2,
                                               Consumable::PreGameBooster3};
inline constexpr std::array InfinitePreGameBoosters = {Consumable::InfinitePreGameBooster1,
                                                       Consumable::InfinitePreGameBooster2,
                                                       Consumable::InfinitePreGameBooster3};
inline constexpr std::array InGameBoosters = {Consumable::InGameBooster1, Consumable::InGameBooster2,
                                              Consumable::InGameBooster3, Consumable::InGameBooster4};

} // namespace CurrencyGroup

bool IsInfiniteBooster(Consumable consumable);
// What is owned for a time, not in a number.
bool IsBuff(Consumable consumable);
int GetInGameBoosterCurrencyIndex(Consumable consumable);

// What a new player starts with, and the most that anybody can hold.
std::int32_t DefaultAmount(Consumable consumable);
std::int64_t MaxAmount(Consumable consumable);

// As the analytics know it.
std::string GetName(Consumable consumable);

// These throw an ArgumentOutOfRangeError for what has no counterpart.
Consumable ToInfinite(Consumable currency);
Consumable ToNonInfinite(Consumable currency);
Switcher::InGameBoosterTypes ToInGameBoosterType(Consumable currency);
Consumable ToCurrency(Switcher::InGameBoosterTypes booster);

// The piece that a booster puts on the board; no item for other consumables.
Switcher::GridItemType GetPowerUpFromPregameBooster(Consumable consumable);
// Whose picture stands for a power-up. A heart for those without a booster.
Consumable GetPregameBoosterFromPowerUp(Switcher::GridItemType item);

} // namespace Vorsk::Shared
