#pragma once

#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "economy/Rewards.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/TaskScope.h"
#include "events/LevelContests.h"
#include "events/NurtureYard.h"
#include "online/EventId.h"
#include "online/PlayerMemory.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IFeatureUnlockManager;
class WorldEventManager;
class WorldMissionManager;

// Books what a won level has brought, and tells home what to show of it. All numbers are changed before home
// shows anything, so a show that is skipped or cut short loses nothing.
class CollectionManager
{
public:
    static constexpr std::int32_t NurtureRewardMultiplier = 100; // for each portion of a finished meal

    struct Parties
    {
        IMutableStorage<GameToWorldContext>& WonLevel;
        WorldEventManager& Events;
        ICurrencyInventory& Inventory;
        const IFeatureUnlockManager& Features;
        WorldMissionManager& Missions;
        NurtureYard& NurtureYard;
        LevelContests& Contests;
        const Online::ICurrentUser& User;
        Core::IKeyValueStore& Preferences;
    };

    explicit CollectionManager(const Parties& parties);

    // What a killed game has won, before anything else changes the wallet.
    void PayWaitingLevel();

    // Home calls this at its start, before its first wait. It books the won level that waits, also one that
    // an earlier run has left, and what it has brought begins anew with this visit. Answers the level from
    // which the player comes: the booked one, or else the one handed over.
    const GameToWorldContext& DepositPostGame(const GameToWorldContext& handedOver);
    const GameToWorldContext& Level() const { return _level; }

    // To show. They are in the wallet already, multiplied.
    const std::vector<ConsumableAmount>& GatheredCurrencies() const { return _gatheredCurrencies; }
    // What the level has added to each event.
    Engine::OrderedMap<Online::EventId, std::int32_t> EventGains;
    std::int32_t GainOf(Online::EventId event) const;
    using RewardsByEvent = Engine::OrderedMap<Online::EventId, std::vector<Reward>>;
    // In the wallet already. Who has shown them all empties the map. A race may end while the player is in a
    // level: its prize waits for home.
    RewardsByEvent& Rewards() { return *_rewards; }
    const RewardsByEvent& Rewards() const { return *_rewards; }
    const YardGain& Yard() const { return _yardGain; }
    const ShowGain& Show() const { return _showGain; }

    // So many of what the wallet holds have come just now. Counters leave them out until the show has brought
    // them.
    std::int32_t Arriving(Consumable consumable) const;

private:
    void Pay(GameToWorldContext& level);
    void Book(const GameToWorldContext& level);
    void CountEventGains(const GameToWorldContext& level);
    CollectData UpdateNurtureEventState(std::int32_t roundsEaten);
    // Rewards that are reached by it are in the wallet at once.
    void Collect(Online::EventId event, std::int32_t amount, const char* reason);

    const Parties _with;
    Online::PlayerMemory<RewardsByEvent> _rewards;
    GameToWorldContext _level;
    std::vector<ConsumableAmount> _gatheredCurrencies;
    YardGain _yardGain;
    ShowGain _showGain;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
