#include "economy/Consumables.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

#include <algorithm>
#include <limits>

namespace Vorsk::Shared
{

using Switcher::GridItemType;
using Switcher::InGameBoosterTypes;

namespace
{

// Between PreGameBooster1 and InfinitePreGameBooster1, and so on.
constexpr int infiniteDistance = 994;

Consumable Shifted(Consumable consumable, int distance)
{
    return static_cast<Consumable>(static_cast<int>(consumable) + distance);
}

[[noreturn]] void Refuse(const char* parameter, int value)
{
    throw Engine::ArgumentOutOfRangeError(parameter, std::to_string(value) + " has no counterpart");
}

template <std::size_t N>
bool IsOneOf(const std::array<Consumable, N>& group, Consumable consumable)
{
    return std::ranges::find(group, consumable) != group.end();
}

} // namespace

std::string ToString(const ConsumableAmount& amount)
{
    return "Consumable: " + std::string(Engine::EnumName(amount.Consumable)) +
           ", Amount: " + std::to_string(amount.Amount);
}

bool IsInfiniteBooster(Consumable consumable)
{
    return IsOneOf(CurrencyGroup::InfinitePreGameBoosters, consumable);
}

bool IsBuff(Consumable consumable)
{
    return consumable == Consumable::SocialBooster2 || consumable == Consumable::InfiniteLife ||
           IsInfiniteBooster(consumable);
}

int GetInGameBoosterCurrencyIndex(Consumable consumable)
{
    return static_cast<int>(consumable) - static_cast<int>(Consumable::InGameBooster1);
}

std::int32_t DefaultAmount(Consumable consumable)
{
    if (consumable == Consumable::Coin)
        return 2000;
    const bool isBooster = IsOneOf(CurrencyGroup::PreGameBoosters, consumable) ||
                           IsOneOf(CurrencyGroup::InGameBoosters, consumable);
    return isBooster ? 3 : 0;
}

std::int64_t MaxAmount(Consumable consumable)
{
    return consumable == Consumable::SocialCoin ? 20 : std::numeric_limits<std::int64_t>::max();
}

std::string GetName(Consumable consumable)
{
    switch (consumable)
    {
    case Consumable::SocialBooster1:
        return "Event Retry";
    case Consumable::SocialBooster2:
        return "Gold Rush";
    case Consumable::PreGameBooster1:
        return "Line blast";
    case Consumable::PreGameBooster2:
        return "Bomb";
    case Consumable::PreGameBooster3:
        return "Color bomb";
    case Consumable::InGameBooster1:
        return "Magic Hammer";
    case Consumable::InGameBooster2:
        return "Horizontal Blast";
    case Consumable::InGameBooster3:
        return "Vertical Blast";
    case Consumable::InGameBooster4:
        return "Shuffle";
    case Consumable::SocialCoin:
        return "Social gift";
    case Consumable::InfiniteLife:
        return "Infinite Life";
    case Consumable::InfinitePreGameBooster1:
    case Consumable::InfinitePreGameBooster2:
    case Consumable::InfinitePreGameBooster3:
        return "Infinite " + GetName(ToNonInfinite(consumable));
    default:
        return std::string(Engine::EnumName(consumable));
    }
}

Consumable ToInfinite(Consumable currency)
{
    if (!IsOneOf(CurrencyGroup::PreGameBoosters, currency))
        Refuse("currency", static_cast<int>(currency));
    return Shifted(currency, infiniteDistance);
}

Consumable ToNonInfinite(Consumable currency)
{
    if (!IsInfiniteBooster(currency))
        Refuse("currency", static_cast<int>(currency));
    return Shifted(currency, -infiniteDistance);
}

InGameBoosterTypes ToInGameBoosterType(Consumable currency)
{
    if (!IsOneOf(CurrencyGroup::InGameBoosters, currency))
        Refuse("currency", static_cast<int>(currency));
    return static_cast<InGameBoosterTypes>(GetInGameBoosterCurrencyIndex(currency) + 1);
}

Consumable ToCurrency(InGameBoosterTypes booster)
{
    const int index = static_cast<int>(booster) - 1;
    if (index < 0 || index >= static_cast<int>(CurrencyGroup::InGameBoosters.size()))
        Refuse("booster", static_cast<int>(booster));
    return CurrencyGroup::InGameBoosters[static_cast<std::size_t>(index)];
}

GridItemType GetPowerUpFromPregameBooster(Consumable consumable)
{
    switch (consumable)
    {
    case Consumable::PreGameBooster1:
        return GridItemType::LineblastHorizontal;
    case Consumable::PreGameBooster2:
        return GridItemType::Bomb;
    case Consumable::PreGameBooster3:
        return GridItemType::Colorbomb;
    default:
        return {};
    }
}

Consumable GetPregameBoosterFromPowerUp(GridItemType item)
{
    switch (item)
    {
    case GridItemType::Colorbomb:
        return Consumable::PreGameBooster3;
    case GridItemType::Bomb:
        return Consumable::PreGameBooster2;
    case GridItemType::LineblastHorizontal:
    case GridItemType::LineblastVertical:
        return Consumable::PreGameBooster1;
    default:
        return Consumable::Life;
    }
}

} // namespace Vorsk::Shared
