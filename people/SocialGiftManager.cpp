/*
 * Sends, requests and claims gifts between friends, and keeps a written trail so that an
 * interrupted exchange can be picked up again. A paid gift stands in UnsentGifts until its
 * delivery is answered, and a claimed one in ClaimedGifts until it is paid out. The first inbox
 * load works off what both lists still hold. Each step that waits for a reply compares the user id
 * afterwards, because the player may have changed and the history would then be another's.
 */
#include "people/SocialGiftManager.h"

#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/WeightedRandom.h"
#include "economy/ICurrencyInventory.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"
#include "people/IFriendManager.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{
constexpr auto reason = "none";
}

SocialGiftManager::SocialGiftManager(IInboxManager& inbox, IRPCHandler& rpcHandler,
                                     ICurrencyInventory& inventory,
                                     IMutableStorage<SocialGiftHistory>& history,
                                     Core::IKeyValueStore& preferences, const Core::IDateTimeProvider& dates,
                                     const IFriendManager& friends, const ICurrentUser& user)
    : _inbox(inbox)
    , _rpcHandler(rpcHandler)
    , _inventory(inventory)
    , _history(history)
    , _preferences(preferences)
    , _dates(dates)
    , _friends(friends)
    , _user(user)
    , _received(user)
{
    // Keeps the first gift of each sender; a second one from the same friend changes nothing here.
    // The flag gathers all new gifts of a load into the one event that OnInboxLoaded raises.
    _inbox.RegisterHandler<ReceivedSocialGiftMessage>(
        [this](const MessageId& id, const ReceivedSocialGiftMessage& gift)
        {
            if (!_received->Gifts.contains(gift.fromUserId))
            {
                _received->Gifts[gift.fromUserId] = id;
                _received->IsChanged = true;
            }
            return false;
        });
    _inboxLoaded = _inbox.OnInboxLoaded().Connect([this] { OnInboxLoaded(); });
    LoadOrReset(_history);
}

SocialGiftManager::~SocialGiftManager()
{
    // The handler holds this object's pointer, so it must not outlive it.
    _inbox.UnregisterHandler<ReceivedSocialGiftMessage>();
}

void SocialGiftManager::OnInboxLoaded()
{
    // The exchange gives back the old value, so leftovers are worked off on the first load only,
    // and later loads go straight to the event.
    if (!std::exchange(_received->IsLoaded, true))
    {
        PayOutUnanswered();
        // Loops over a copy, since DeliverAsync takes entries out of the list itself.
        for (const std::int64_t userId : std::vector(_history.Data().UnsentGifts))
            _tasks.Start(DeliverAsync(userId));
    }
    if (std::exchange(_received->IsChanged, false))
        OnGiftStateUpdated.Raise();
}

// Where the answer to a claim got lost, the server may have taken the gift from the inbox all the same.
void SocialGiftManager::PayOutUnanswered()
{
    // A copy again, because PayOut erases from the original.
    const std::vector<MessageId> claimed = _history.Data().ClaimedGifts;
    if (claimed.empty())
        return;
    // A gift still in the inbox was not taken: it isn't paid, only its note goes, and the player
    // can claim it anew.
    for (const MessageId& gift : claimed)
        if (!_inbox.Message<ReceivedSocialGiftMessage>(gift))
            PayOut(gift);
    _history.Data().ClaimedGifts.clear();
    _history.Save();
}

int SocialGiftManager::NumGiftRelatedRequests() const
{
    return static_cast<int>(std::ranges::count_if(
        _received->Gifts,
        [this](const auto& gift)
        {
            // Who has left the game has no window where one could open it.
            const auto& friends = _friends.FriendProfiles();
            return std::ranges::find(friends, gift.first, &UserProfile::id) != friends.end() &&
                   !_inbox.HasSeenMessage(gift.second);
        }));
}

void SocialGiftManager::MarkMessagesAsSeen()
{
    for (const auto& [sender, gift] : _received->Gifts)
        if (!_inbox.HasSeenMessage(gift))
            _inbox.MarkMessageAsSeen(gift);
}

bool SocialGiftManager::HasReceivedGiftFrom(std::int64_t userId) const
{
    return _received->Gifts.contains(userId);
}

SocialGiftManager::TimeSpan SocialGiftManager::RemainingTime(const SocialGiftHistory::Times& times,
                                                             std::int64_t userId) const
{
    const auto last = times.find(userId);
    // Sent 20 hours ago leaves 4 hours, sent 30 hours ago gives -6. At exactly 24 hours the result
    // is 0, which CanSendGift and CanRequestGift still refuse.
    return Timeout -
           Core::TimeSince(last == times.end() ? Engine::DateTime() : last->second, _dates.UtcNow());
}

SocialGiftManager::TimeSpan SocialGiftManager::RemainingSendTime(std::int64_t userId) const
{
    return RemainingTime(_history.Data().SentGifts, userId);
}

SocialGiftManager::TimeSpan SocialGiftManager::RemainingRequestTime(std::int64_t userId) const
{
    return RemainingTime(_history.Data().RequestedGifts, userId);
}

// Takes the coin, notes the gift, writes that to disk and only then delivers. The 24 hours are not
// checked here, so that is up to the caller.
Engine::Task<bool> SocialGiftManager::SendAsync(std::int64_t userId)
{
    if (!_inventory.Withdraw(Consumable::SocialCoin, 1, reason))
        co_return false;
    // Counts at once, so that nobody sends two with a quick second tap.
    _history.Data().SentGifts[userId] = _dates.UtcNow();
    _history.Data().UnsentGifts.push_back(userId);
    _history.Save();
    const std::int64_t sender = _user.UserId();
    // Or the game could end with the gift sent and the coin still there.
    const bool isPaid = co_await _preferences.SaveAtOnceAsync();
    if (sender != _user.UserId())
        co_return false; // it waits for him
    if (isPaid)
        co_return co_await DeliverAsync(userId);
    TakeBack(userId);
    co_return false;
}

// When nobody knows whether it has arrived, a friend rather gets one for nothing than that a coin is lost.
Engine::Task<bool> SocialGiftManager::DeliverAsync(std::int64_t userId)
{
    const std::vector<std::int64_t>& unsent = _history.Data().UnsentGifts;
    // The list is searched first, so a friend without an unsent gift never gets into Sending. The
    // insert fails when a delivery to him is already running, as when SendAsync and the first
    // inbox load both start one.
    if (std::ranges::find(unsent, userId) == unsent.end() || !_received->Sending.insert(userId).second)
        co_return true; // it is on its way, or there already
    const std::int64_t sender = _user.UserId();
    const Result<Response> answer = co_await _rpcHandler.FriendService.SendSocialGift({userId});
    if (sender != _user.UserId())
        co_return HasSucceeded(answer);
    // Must go whatever the answer, or the next gift to this friend would be reported as sent
    // without being sent.
    _received->Sending.erase(userId);
    if (!HasSucceeded(answer))
    {
        TakeBack(userId);
        co_return false;
    }
    std::erase(_history.Data().UnsentGifts, userId);
    _history.Save();
    _tasks.Start(_preferences.SaveAtOnceAsync()); // or the next start would send it again
    co_return true;
}

// Undoes all that SendAsync noted: with the time gone too, the player may send to this friend
// again at once.
void SocialGiftManager::TakeBack(std::int64_t userId)
{
    _inventory.Deposit(Consumable::SocialCoin, 1, reason);
    _history.Data().SentGifts.erase(userId);
    std::erase(_history.Data().UnsentGifts, userId);
    _history.Save();
}

Engine::Task<bool> SocialGiftManager::RequestAsync(std::int64_t userId)
{
    if (!HasSucceeded(co_await ForSamePlayer(_user, _rpcHandler.FriendService.RequestSocialGift({userId}))))
        co_return false;
    // Written only after success, so a failed request can be repeated without waiting.
    _history.Data().RequestedGifts[userId] = _dates.UtcNow();
    _history.Save();
    co_return true;
}

Engine::Task<std::optional<ConsumableAmount>> SocialGiftManager::ClaimAsync(std::int64_t userId)
{
    const auto waiting = _received->Gifts.find(userId);
    if (waiting == _received->Gifts.end())
        co_return std::nullopt;
    const MessageId gift = waiting->second;
    _received->Gifts.erase(userId); // nobody claims it twice
    const std::int64_t player = _user.UserId();
    const auto isHere = [&] { return player == _user.UserId(); };
    const std::optional<bool> isOnServer = co_await IsOnServerAsync(gift);
    if (isOnServer && isHere())
    {
        std::vector<MessageId>& claimed = _history.Data().ClaimedGifts;
        // Taking out the old note also keeps the gift from being listed twice when it is added
        // again below.
        const bool wasClaimed = std::erase(claimed, gift) > 0;
        if (!*isOnServer) // an earlier claim got it without an answer, or another device
            co_return wasClaimed ? std::optional(PayOut(gift)) : std::nullopt;
        claimed.push_back(gift);
        _history.Save();
        const bool isNoted = co_await _preferences.SaveAtOnceAsync();
        // Three outcomes: true pays, false drops the note, and no answer keeps it. In the last
        // case a later claim that finds the gift gone from the server sees the note and pays.
        std::optional<bool> isDeleted = false;
        if (isNoted && isHere())
            isDeleted = co_await _inbox.DeleteMessage(gift);
        if (isDeleted == true && isHere())
            co_return PayOut(gift);
        if (isDeleted == false && isHere()) // the server wasn't asked, or another device was first
        {
            std::erase(claimed, gift);
            _history.Save();
        }
    }
    // Back on offer, as nothing was paid.
    if (isHere())
        _received->Gifts[userId] = gift;
    co_return std::nullopt;
}

// Nothing without an answer.
Engine::Task<std::optional<bool>> SocialGiftManager::IsOnServerAsync(MessageId gift) const
{
    // Asks from one position earlier so that the gift itself can be in the reply: for 8 it passes
    // 7 and looks for 8. A reply without an inbox counts as not there.
    const Result<UserInbox> rest =
        co_await _rpcHandler.UserInboxService.Load({.position = gift.SequenceId - 1});
    if (rest.HasError())
        co_return std::nullopt;
    co_return rest.Value&& std::ranges::find(rest.Value->messages, gift.SequenceId,
                                             &UserInboxMessage::position) != rest.Value->messages.end();
}

// Draws the reward only now, and settles deposit and note without waiting in between.
ConsumableAmount SocialGiftManager::PayOut(const MessageId& gift)
{
    const std::vector<ConsumableAmount> rewards{{Consumable::SocialBooster2, std::chrono::minutes(15)},
                                                {Consumable::SocialBooster1, 1}};
    const ConsumableAmount reward = Core::WeightedRandom::GetRandom(rewards);
    _inventory.Deposit(reward, reason);
    std::erase(_history.Data().ClaimedGifts, gift);
    _history.Save();
    return reward;
}

} // namespace Vorsk::Shared
