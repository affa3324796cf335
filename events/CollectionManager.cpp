#include "events/CollectionManager.h"

namespace Vorsk::Shared
{

const GameToWorldContext& CollectionManager::DepositPostGame(const GameToWorldContext& handedOver)
{
    _level = handedOver;
    _gatheredCurrencies.clear();
    EventGains.clear();
    Rewards.clear();
    _yard = {};
    for (const auto& [consumable, amount] : _level.GatheredCurrencies)
        _gatheredCurrencies.emplace_back(consumable, amount);
    return _level;
}

std::int32_t CollectionManager::Arriving(Consumable consumable) const
{
    std::int32_t amount = 0;
    const auto add = [&](const std::vector<ConsumableAmount>& amounts)
    {
        for (const ConsumableAmount& arrived : amounts)
            if (arrived.Consumable == consumable)
                amount += arrived.Amount;
    };
    add(_gatheredCurrencies);
    for (const auto& [event, rewards] : Rewards)
        for (const Reward& reward : rewards)
            add(reward.CurrencyAmounts);
    return amount;
}

} // namespace Vorsk::Shared
