#pragma once

#include "economy/GameToWorldContext.h"
#include "economy/Rewards.h"
#include "engine/base/OrderedMap.h"
#include "events/NurtureYard.h"
#include "online/EventId.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// Books what a won level has brought, and tells home what to show of it. All numbers are changed before home
// shows anything, so a show that is skipped or cut short loses nothing.
class CollectionManager
{
public:
    // Home calls this at its start, before its first wait. It books the won level that waits, also one that
    // an earlier run has left, and everything below begins anew with this visit. Answers the level from which
    // the player comes: the booked one, or else the one handed over.
    const GameToWorldContext& DepositPostGame(const GameToWorldContext& handedOver);

    // To show. They are in the wallet already, multiplied.
    const std::vector<ConsumableAmount>& GatheredCurrencies() const { return _gatheredCurrencies; }
    // What the level has added to each event.
    Engine::OrderedMap<Online::EventId, std::int32_t> EventGains;
    // Reached in this visit and in the wallet already. Who has shown them all empties the map.
    Engine::OrderedMap<Online::EventId, std::vector<Reward>> Rewards;
    const YardGain& Yard() const { return _yard; }

    // So many of what the wallet holds have come just now. Counters leave them out until the show has brought
    // them.
    std::int32_t Arriving(Consumable consumable) const;

private:
    GameToWorldContext _level;
    std::vector<ConsumableAmount> _gatheredCurrencies;
    YardGain _yard;
};

} // namespace Vorsk::Shared
