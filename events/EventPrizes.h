#pragma once

#include "economy/Rewards.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/EventId.h"
#include "online/EventRecords.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

namespace Online
{
class ICurrentUser;
}
class CollectionManager;
class GrandShow;
class OnlineEventManager;
struct OnlineEventInfo;

// Pays what the player has won against others in the events of the server. Home shows it afterwards.
class EventPrizes
{
public:
    EventPrizes(OnlineEventManager& events, GrandShow& show, CollectionManager& collection,
                ICurrencyInventory& inventory, const RewardDataController& payouts,
                const Online::ICurrentUser& user, Core::IKeyValueStore& preferences);

    // Takes the result of an event that is over. False when the server can't be asked: then it waits for
    // another time. The prize is in the wallet in the same frame in which the result goes, so a game that is
    // killed keeps either.
    Engine::Task<bool> Claim(Online::EventId event) { return _tasks.Run(ClaimAsync(event)); }

    // Counted from 1.
    static std::int64_t PlaceOf(const Online::WorldEventInstanceEntry& instance, std::int64_t userId);

private:
    Engine::Task<bool> ClaimAsync(Online::EventId event);
    void Pay(Online::EventId event, const Online::WorldEventInstanceEntry& result, std::int32_t tier);
    void Hand(Online::EventId event, OvrinPayoutId prize, const char* reason);

    OnlineEventManager& _events;
    GrandShow& _show;
    CollectionManager& _collection;
    ICurrencyInventory& _inventory;
    const RewardDataController& _payouts;
    const Online::ICurrentUser& _user;
    Core::IKeyValueStore& _preferences;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
