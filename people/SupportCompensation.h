#pragma once

#include "core/storage/Storage.h"
#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/IInboxManager.h"
#include "online/PlayerMemory.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class LifeManager;

// A gift of the customer support that the server was asked to forget, and hasn't said whether it did.
struct ClaimedCompensation
{
    Online::MessageId Message;
    Online::CustomerSupport Gift;
};
BOOST_DESCRIBE_STRUCT(ClaimedCompensation, (), (Message, Gift))

// Pays what the customer support gives a player. It leaves the inbox first, so that nobody gets it twice.
class SupportCompensation
{
public:
    SupportCompensation(Online::IInboxManager& inbox, ICurrencyInventory& inventory, LifeManager& lives,
                        IMutableStorage<std::vector<ClaimedCompensation>>& claimed,
                        Core::IKeyValueStore& preferences, const Online::ICurrentUser& user);

    bool IsWaiting() const;
    // The oldest that waits. Answers what is in the wallet now, which may be nothing; it is paid also when
    // nobody awaits the answer any more.
    Engine::Task<std::vector<ConsumableAmount>> ClaimAsync() { return _tasks.Run(ClaimNextAsync()); }

private:
    Engine::Task<std::vector<ConsumableAmount>> ClaimNextAsync();
    std::vector<ConsumableAmount> Pay(const Online::CustomerSupport& gift);
    void OnInboxLoaded();
    void LookForMore();

    Online::IInboxManager& _inbox;
    ICurrencyInventory& _inventory;
    LifeManager& _lives;
    IMutableStorage<std::vector<ClaimedCompensation>>& _claimed;
    Core::IKeyValueStore& _preferences;
    const Online::ICurrentUser& _user;
    Online::PlayerMemory<bool> _hasLoaded;
    Online::PlayerMemory<bool> _isWaiting; // home asks with each frame
    Engine::Connection _inboxLoaded;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
