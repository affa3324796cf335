#include "economy/Rewards.h"

#include "economy/ICurrencyInventory.h"
#include "engine/base/Errors.h"
#include "engine/base/Record.h"

#include <boost/mp11/algorithm.hpp>

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

namespace
{

template <class Map>
const typename Map::mapped_type& Find(const Map& map, OvrinPayoutId id)
{
    const auto found = map.find(id);
    if (found == map.end())
        throw Engine::KeyNotFoundError("There is no reward " + std::to_string(static_cast<int>(id)));
    return found->second;
}

std::vector<OvrinPayoutId> Family(OvrinPayoutId first, OvrinPayoutId last)
{
    std::vector<OvrinPayoutId> ids;
    for (int id = static_cast<int>(first); id <= static_cast<int>(last); ++id)
        ids.push_back(static_cast<OvrinPayoutId>(id));
    return ids;
}

} // namespace

RewardDataController::RewardDataController(const ProductInventoryController& products,
                                           const RewardPayouts& payouts)
{
    const auto add = [&](const RewardPayoutData& row)
    {
        const Reward reward{products.GetProducts(row.rewards), row.chestTier};
        if (!_rewards.emplace(row.payoutId, reward).second)
            throw Engine::ArgumentError("The reward " + std::to_string(static_cast<int>(row.payoutId)) +
                                        " is listed twice");
        if (row.targets > 0)
            _targets.emplace(row.payoutId, row.targets);
    };
    boost::mp11::mp_for_each<Engine::FieldsOf<RewardPayouts>>(
        [&](auto list) { std::ranges::for_each(payouts.*list.pointer, add); });
}

const Reward& RewardDataController::GetReward(OvrinPayoutId payoutId) const
{
    return Find(_rewards, payoutId);
}

std::vector<Reward> RewardDataController::GetRewards(std::span<const OvrinPayoutId> ids) const
{
    std::vector<Reward> rewards;
    for (const OvrinPayoutId id : ids)
        rewards.push_back(GetReward(id));
    return rewards;
}

std::vector<std::int32_t> RewardDataController::GetTargets(std::span<const OvrinPayoutId> ids) const
{
    std::vector<std::int32_t> targets;
    for (const OvrinPayoutId id : ids)
        targets.push_back(Find(_targets, id));
    return targets;
}

namespace RewardStructure
{

using enum OvrinPayoutId;

std::vector<OvrinPayoutId> AgilityRaceWinReward()
{
    return Family(AgilityWinTier1, AgilityWinTier3);
}
std::vector<OvrinPayoutId> EnduranceRaceWinRewards()
{
    return Family(EnduranceWinPlace1, EnduranceWinPlace3);
}
std::vector<OvrinPayoutId> EndOfContentLeaderboardReward()
{
    return Family(EoCPlacement1, EoCPlacement10);
}
std::vector<OvrinPayoutId> DuelPayout()
{
    return Family(DuelPayIndex1, DuelPayIndex5);
}
std::vector<OvrinPayoutId> BombBlast()
{
    return Family(BombasticPayIndex1, BombasticPayIndex25);
}
std::vector<OvrinPayoutId> HatOfP()
{
    return Family(PawsomePayIndex1, PawsomePayIndex25);
}
std::vector<OvrinPayoutId> EndOfContentReward()
{
    return Family(EoCPayIndex1, EoCPayIndex20);
}
std::vector<OvrinPayoutId> PetSave()
{
    return Family(NurturePayIndex1, NurturePayIndex15);
}

} // namespace RewardStructure

void Deposit(ICurrencyInventory& inventory, std::span<const Reward> rewards, const std::string& reason)
{
    for (const Reward& reward : rewards)
        for (const ConsumableAmount& amount : reward.CurrencyAmounts)
            inventory.Deposit(amount, reason);
}

std::vector<ConsumableAmount> ToConsumableAmounts(const Online::ConsumablesInventory& inventory)
{
    std::vector<ConsumableAmount> amounts;
    for (const auto& [consumable, count] : inventory.items)
        amounts.emplace_back(consumable, static_cast<std::int32_t>(count));
    for (const auto& [consumable, time] : inventory.temporalItems)
        amounts.emplace_back(consumable, std::chrono::milliseconds(time));
    return amounts;
}

} // namespace Vorsk::Shared
