#pragma once

#include "economy/Rewards.h"
#include "engine/base/Event.h"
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

// Pays what the player has won against others in the events of the server, as soon as he has taken the
// result. Home shows it afterwards.
class EventPrizes
{
public:
    EventPrizes(OnlineEventManager& events, GrandShow& show, CollectionManager& collection,
                ICurrencyInventory& inventory, const RewardDataController& payouts,
                const Online::ICurrentUser& user, Core::IKeyValueStore& preferences);

private:
    void Pay(Online::EventId event, const Online::WorldEventInstanceEntry& result, std::int32_t tier);
    void PayHurdles(std::int32_t tier);
    void PayLongRun(std::int64_t place);
    void Hand(Online::EventId event, OvrinPayoutId prize, const char* reason);

    GrandShow& _show;
    CollectionManager& _collection;
    ICurrencyInventory& _inventory;
    const RewardDataController& _payouts;
    const Online::ICurrentUser& _user;
    Core::IKeyValueStore& _preferences;
    Engine::Connection _taken;
    Engine::Connection _roundBegan;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
