#pragma once

#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "economy/Rewards.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/TaskScope.h"
#include "events/LevelContests.h"
#include "events/NurtureYard.h"
#include "online/EventId.h"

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

    CollectionManager(IMutableStorage<GameToWorldContext>& wonLevel, WorldEventManager& events,
                      ICurrencyInventory& inventory, const IFeatureUnlockManager& features,
                      WorldMissionManager& missions, NurtureYard& yard, LevelContests& contests,
                      Core::IKeyValueStore& preferences);

    // What a killed game has won, before anything else changes the wallet.
    void PayWaitingLevel();

    // Home calls this at its start, before its first wait. It books the won level that waits, also one that
    // an earlier run has left, and everything below begins anew with this visit. Answers the level from which
    // the player comes: the booked one, or else the one handed over.
    const GameToWorldContext& DepositPostGame(const GameToWorldContext& handedOver);
    const GameToWorldContext& Level() const { return _level; }

    // To show. They are in the wallet already, multiplied.
    const std::vector<ConsumableAmount>& GatheredCurrencies() const { return _gatheredCurrencies; }
    // What the level has added to each event.
    Engine::OrderedMap<Online::EventId, std::int32_t> EventGains;
    std::int32_t GainOf(Online::EventId event) const;
    // Reached in this visit and in the wallet already. Who has shown them all empties the map.
    Engine::OrderedMap<Online::EventId, std::vector<Reward>> Rewards;
    const YardGain& Yard() const { return _yardGain; }
    const ShowGain& Show() const { return _showGain; }

    // So many of what the wallet holds have come just now. Counters leave them out until the show has brought
    // them.
    std::int32_t Arriving(Consumable consumable) const;

private:
    void Pay(GameToWorldContext& level);
    void Book(const GameToWorldContext& level);
    void CountEventGains(const GameToWorldContext& level);
    void UpdateCollectEvent(Online::EventId event, const char* reason);
    CollectData UpdateNurtureEventState(std::int32_t roundsEaten);
    // Rewards that are reached by it are in the wallet at once.
    void Collect(Online::EventId event, std::int32_t amount, const char* reason);

    IMutableStorage<GameToWorldContext>& _wonLevel;
    WorldEventManager& _events;
    ICurrencyInventory& _inventory;
    const IFeatureUnlockManager& _features;
    WorldMissionManager& _missions;
    NurtureYard& _yard;
    LevelContests& _contests;
    Core::IKeyValueStore& _preferences;

    GameToWorldContext _level;
    std::vector<ConsumableAmount> _gatheredCurrencies;
    YardGain _yardGain;
    ShowGain _showGain;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
