#include "economy/LevelCoins.h"

#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{
constexpr auto PromisedKey = "PromisedLevelCoins";
}

void LevelCoins::Start()
{
    if (_preferences.GetInt(PromisedKey, 0) > 0)
        Pay(0);
}

void LevelCoins::Promise(std::int32_t coins)
{
    _preferences.SetInt(PromisedKey, coins);
}

std::int32_t LevelCoins::Pay(std::int32_t coins)
{
    coins = std::max(coins, _preferences.GetInt(PromisedKey, 0));
    _preferences.SetInt(PromisedKey, 0);
    _inventory.Deposit(Consumable::Coin, coins, "level_completed");
    return coins;
}

} // namespace Vorsk::Shared
