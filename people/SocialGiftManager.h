#pragma once

#include "core/storage/Storage.h"
#include "economy/Consumables.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/TaskScope.h"
#include "online/IInboxManager.h"
#include "online/PlayerMemory.h"

#include <boost/describe/class.hpp>

#include <chrono>
#include <cstdint>
#include <optional>
#include <set>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IFriendManager;

namespace Online
{
class IRPCHandler;
}

// By the friend's id, when the player last asked him for a gift and sent him one.
struct SocialGiftHistory
{
    using Times = Engine::OrderedMap<std::int64_t, Engine::DateTime>;

    Times RequestedGifts = {};
    Times SentGifts = {};
    std::vector<Online::MessageId> ClaimedGifts = {}; // not paid out yet
    std::vector<std::int64_t> UnsentGifts = {};       // paid, and not known to have arrived
};
BOOST_DESCRIBE_STRUCT(SocialGiftHistory, (), (RequestedGifts, SentGifts, ClaimedGifts, UnsentGifts))

// Gifts between friends: one a day to each. Sending costs a social coin, and who gets one claims a social
// booster for it.
class SocialGiftManager
{
public:
    using TimeSpan = Engine::DateTime::Duration;
    static constexpr std::chrono::hours Timeout{24};

    SocialGiftManager(Online::IInboxManager& inbox, Online::IRPCHandler& rpcHandler,
                      ICurrencyInventory& inventory, IMutableStorage<SocialGiftHistory>& history,
                      Core::IKeyValueStore& preferences, const Core::IDateTimeProvider& dates,
                      const IFriendManager& friends, const Online::ICurrentUser& user);
    ~SocialGiftManager();

    // Somebody new has sent a gift.
    Engine::Event<> OnGiftStateUpdated;

    // Friends whose gift the player hasn't seen.
    int NumGiftRelatedRequests() const;
    void MarkMessagesAsSeen();
    bool HasReceivedGiftFrom(std::int64_t userId) const;

    // Until the next gift; below 0 when the wait is over.
    TimeSpan RemainingSendTime(std::int64_t userId) const;
    TimeSpan RemainingRequestTime(std::int64_t userId) const;
    bool CanSendGift(std::int64_t userId) const { return RemainingSendTime(userId) < TimeSpan(); }
    bool CanRequestGift(std::int64_t userId) const { return RemainingRequestTime(userId) < TimeSpan(); }

    // False when the friend may get none; then the coin is back.
    Engine::Task<bool> SendSocialGift(std::int64_t userId) { return _tasks.Run(SendAsync(userId)); }
    Engine::Task<bool> RequestSocialGift(std::int64_t userId) { return _tasks.Run(RequestAsync(userId)); }
    // Nothing when there is no gift of this player, no connection, or another device has claimed it.
    Engine::Task<std::optional<ConsumableAmount>> ClaimGift(std::int64_t userId)
    {
        return _tasks.Run(ClaimAsync(userId));
    }

private:
    struct Inbox
    {
        Engine::OrderedMap<std::int64_t, Online::MessageId> Gifts; // the first of each sender
        std::set<std::int64_t> Sending;                            // to these friends
        bool IsChanged = false;
        bool IsLoaded = false;
    };

    Engine::Task<bool> SendAsync(std::int64_t userId);
    Engine::Task<bool> DeliverAsync(std::int64_t userId);
    void TakeBack(std::int64_t userId);
    Engine::Task<bool> RequestAsync(std::int64_t userId);
    Engine::Task<std::optional<ConsumableAmount>> ClaimAsync(std::int64_t userId);
    TimeSpan RemainingTime(const SocialGiftHistory::Times& times, std::int64_t userId) const;
    Engine::Task<std::optional<bool>> IsOnServerAsync(Online::MessageId gift) const;
    void OnInboxLoaded();
    void PayOutUnanswered();
    ConsumableAmount PayOut(const Online::MessageId& gift);

    Online::IInboxManager& _inbox;
    Online::IRPCHandler& _rpcHandler;
    ICurrencyInventory& _inventory;
    IMutableStorage<SocialGiftHistory>& _history;
    Core::IKeyValueStore& _preferences;
    const Core::IDateTimeProvider& _dates;
    const IFriendManager& _friends;
    const Online::ICurrentUser& _user;
    Online::PlayerMemory<Inbox> _received;
    Engine::Connection _inboxLoaded;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
