#include "economy/LevelCoins.h"

#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{
constexpr auto promisedKey = "PromisedLevelCoins";
}

void LevelCoins::Start()
{
    if (_preferences.GetInt(promisedKey, 0) > 0)
        Pay(0);
}

void LevelCoins::Promise(std::int32_t coins)
{
    _preferences.SetInt(promisedKey, coins);
}

std::int32_t LevelCoins::Pay(std::int32_t coins)
{
    coins = std::max(coins, _preferences.GetInt(promisedKey, 0));
    _preferences.SetInt(promisedKey, 0);
    _inventory.Deposit(Consumable::Coin, coins, "level_completed");
    return coins;
}

} // namespace Vorsk::Shared
