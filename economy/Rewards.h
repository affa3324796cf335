#pragma once

#include "economy/Consumables.h"
#include "economy/OvrinPayoutId.h"
#include "economy/ProductInventory.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

class ICurrencyInventory;

// What the player is handed at once: a chest of a tier, and what is in it, in the order in which it is shown.
struct Reward
{
    std::vector<ConsumableAmount> CurrencyAmounts;
    std::int32_t Tier = 0;
};

// A row of the tables. On a ladder, the target is how much it takes from the step before, not in all.
struct RewardPayoutData
{
    OvrinPayoutId payoutId{};
    std::int32_t chestTier = 0;
    std::vector<std::string> rewards;
    std::int32_t targets = 0;
};
BOOST_DESCRIBE_STRUCT(RewardPayoutData, (), (payoutId, chestTier, rewards, targets))

struct RewardPayouts
{
    std::vector<RewardPayoutData> agilityPayout;
    std::vector<RewardPayoutData> endurancePayout;
    std::vector<RewardPayoutData> eocPayout;

    std::vector<RewardPayoutData> bombasticRewards;
    std::vector<RewardPayoutData> pawsomeRewards;
    std::vector<RewardPayoutData> nurturePayout;
    std::vector<RewardPayoutData> petLurePayout;
    std::vector<RewardPayoutData> eocLadderPayout;
    std::vector<RewardPayoutData> duelPayout;
};
BOOST_DESCRIBE_STRUCT(RewardPayouts, (),
                      (agilityPayout, endurancePayout, eocPayout, bombasticRewards, pawsomeRewards,
                       nurturePayout, petLurePayout, eocLadderPayout, duelPayout))

// All defined rewards, by their ids. What is not there is a KeyNotFoundError.
class RewardDataController
{
public:
    // Throws when an id comes twice or a product is unknown.
    RewardDataController(const ProductInventoryController& products, const RewardPayouts& payouts);

    const Reward& GetReward(OvrinPayoutId payoutId) const;
    std::vector<Reward> GetRewards(std::span<const OvrinPayoutId> ids) const;
    std::vector<std::int32_t> GetTargets(std::span<const OvrinPayoutId> ids) const;

private:
    std::map<OvrinPayoutId, Reward> _rewards;
    std::map<OvrinPayoutId, std::int32_t> _targets;
};

// The ladders of the live events, the lowest step first.
namespace RewardStructure
{

std::vector<OvrinPayoutId> AgilityRaceWinReward();
std::vector<OvrinPayoutId> EnduranceRaceWinRewards();
std::vector<OvrinPayoutId> EndOfContentLeaderboardReward();
std::vector<OvrinPayoutId> DuelPayout();
std::vector<OvrinPayoutId> BombBlast();
std::vector<OvrinPayoutId> HatOfP();
std::vector<OvrinPayoutId> EndOfContentReward();
std::vector<OvrinPayoutId> PetSave();

} // namespace RewardStructure

void Deposit(ICurrencyInventory& inventory, std::span<const Reward> rewards, const std::string& reason);
// What the server hands out: numbers, then times in milliseconds.
std::vector<ConsumableAmount> ToConsumableAmounts(const Online::ConsumablesInventory& inventory);

} // namespace Vorsk::Shared
