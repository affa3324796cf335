/*
 * Lists the friend requests from the inbox and carries out the player's answers. A refresh makes
 * an empty row for a new request, and FillAsync then fills it with the sender's profile or takes
 * it away. An answer hides the row, passes the online check and goes on to AcceptAsync or
 * DeclineAsync; a row still there afterwards is shown again. The inbox is the measure of what is
 * open: a row whose message has gone from it is removed.
 */
#include "world/social/SocialRequests.h"

#include "analytics/events/Meta.h"
#include "core/Attempt.h"
#include "core/Debug.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/social/SocialContactRequestView.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/social/SocialScreenController.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace Vorsk::World
{

using Shared::FriendshipResult;
using Shared::Online::FriendRequestMessage;

void SocialRequests::Start()
{
    // Requests that come in while another tab is open aren't listed yet. They stay above the last
    // seen mark, so the refresh on showing this tab picks them up.
    _connections.push_back(_with.Screen.OnTabShown.Connect(
        [this](SocialTab tab)
        {
            if (tab == SocialTab::Requests)
                RefreshSocialRequests();
        }));
    _connections.push_back(_with.Inbox.OnInboxLoaded().Connect(
        [this]
        {
            if (_with.Screen.Tab() == SocialTab::Requests) // the player sees who comes, or finds him there
                RefreshSocialRequests();
        }));
    _connections.push_back(_with.Friends.OnFriendsUpdated.Connect([this] { RemoveAnswered(); }));
    _connections.push_back(_with.View.OnRequestClicked.Connect(
        [this](const Shared::Online::UserProfile& player) { _with.Screen.ShowCard(player); }));
    _connections.push_back(
        _with.View.OnAcceptClicked.Connect([this](MessageId id) { _tasks.Start(AnswerAsync(id, true)); }));
    _connections.push_back(
        _with.View.OnDeclineClicked.Connect([this](MessageId id) { _tasks.Start(AnswerAsync(id, false)); }));
}

void SocialRequests::RefreshSocialRequests()
{
    const std::int64_t player = _with.Profiles.LocalUserId();
    // The exchange stores the new player and compares him with the old one in one step. After a
    // change of account the old rows go, and the mark falls to 0 so that the new player's requests
    // all count as new.
    if (std::exchange(_player, player) != player)
    {
        _with.View.Clear();
        _lastSeenRequestTimestamp = 0;
    }
    for (const auto& [id, message] : _with.Inbox.Messages<FriendRequestMessage>())
    {
        // The mark needs messages in rising order of SequenceId. With the mark at 100, messages
        // 90, 120 and 130 give rows for 120 and 130 and leave it at 130; had 130 come before 120,
        // then 120 would be passed over.
        if (message.operation != Shared::Online::FriendRequestOperation::Requested ||
            id.SequenceId <= _lastSeenRequestTimestamp)
            continue;
        _lastSeenRequestTimestamp = id.SequenceId;
        if (IsListed(message.fromUserId)) // and asks once more
            continue;
        _with.View.CreateRequestItem(id);
        _tasks.Start(FillAsync(id, message.fromUserId));
    }
    _with.View.MaybeToggleNoRequests();
}

bool SocialRequests::IsListed(std::int64_t sender) const
{
    // Rows hold message ids, not senders, so each id is looked up in the inbox. A row whose
    // message has gone matches nobody.
    return std::ranges::any_of(_with.View.Messages(),
                               [&](MessageId id)
                               {
                                   const auto message = _with.Inbox.Message<FriendRequestMessage>(id);
                                   return message && message->fromUserId == sender;
                               });
}

Engine::Task<> SocialRequests::FillAsync(MessageId id, std::int64_t sender)
{
    const auto player = co_await _with.Profiles.FindUserProfile(sender)->Result();
    if (!player)
    {
        Debug::LogError("Profiles was null");
        _with.View.RemoveItem(id);
        co_return _with.View.MaybeToggleNoRequests();
    }
    // The inbox counts in microseconds.
    _with.View.UpdateItemData(id, *player, Engine::DateTime::FromUnixMilliseconds(id.SequenceId / 1000));
    if (!_with.Inbox.HasSeenMessage(id))
        _with.Inbox.MarkMessageAsSeen(id);
}

// Elsewhere, as on a card.
void SocialRequests::RemoveAnswered()
{
    for (const MessageId id : _with.View.Messages())
        if (!_with.Inbox.Message<FriendRequestMessage>(id))
            _with.View.RemoveItem(id);
    _with.View.MaybeToggleNoRequests();
}

// The row goes at once. If it waited for the server, the others would move up under the next tap.
Engine::Task<> SocialRequests::AnswerAsync(MessageId id, bool accepts)
{
    _with.View.ToggleItem(id, false);
    // Without a connection nothing is sent, and the row simply comes back.
    if (co_await _with.Online.PassAsync())
        co_await Attempt(accepts ? AcceptAsync(id) : DeclineAsync(id));
    _with.View.ToggleItem(id, true); // if it is still there
}

Engine::Task<> SocialRequests::AcceptAsync(MessageId id)
{
    const auto message = _with.Inbox.Message<FriendRequestMessage>(id);
    if (!message)
        co_return;
    // Accepting means sending a request back, with the code the sender used, if there was one.
    const FriendshipResult result =
        co_await _with.Friends.SendFriendRequest(message->fromUserId, message->fromCode, "Request screen");
    // The answer to an earlier try may have got lost.
    const bool isFriend = result == FriendshipResult::Success || _with.Friends.IsFriend(message->fromUserId);
    // Both failures leave the row and the message alone, so the player can try again, for instance
    // after making room.
    if (!isFriend && result == FriendshipResult::NoFreeFriendSlots)
        co_return co_await _with.Views.slotsFullPopup->Show();
    if (!isFriend)
        co_return _with.Online.SayItFailed(result);
    _with.Tracking.SocialInviteAccepted(message->fromCode ? "Code" : "Default", message->fromUserId);
    _with.View.RemoveItem(id);
    if (_with.View.requestListContainer->Owner().IsActive()) // or he has turned to another tab
        _with.Screen.ShowTab(SocialTab::Friends);
    // Here he was already a friend although this try didn't succeed. The request is then deleted
    // by hand, before the notifications are counted anew.
    if (result != FriendshipResult::Success) // or the request has gone with its answer
        co_await _with.Inbox.DeleteMessage(id);
    _with.Screen.RefreshSocialNotifications();
}

// All that the same player has asked. The first goes last: it holds his row.
Engine::Task<> SocialRequests::DeclineAsync(MessageId id)
{
    const auto declined = _with.Inbox.Message<FriendRequestMessage>(id);
    const auto messages = _with.Inbox.Messages<FriendRequestMessage>();
    // If requests 10, 20 and 30 come from one sender, the row belongs to 10 and they go as 30, 20,
    // 10. Should 20 fail, 10 is still in the inbox and its row can be used for another try. If the
    // declined message has already gone, the loop skips everything and RemoveAnswered clears the
    // row.
    for (const auto& [each, message] : std::views::reverse(messages))
    {
        if (!declined || message.fromUserId != declined->fromUserId ||
            message.operation != Shared::Online::FriendRequestOperation::Requested)
            continue;
        if (!co_await _with.Inbox.DeleteMessage(each)) // the answer may have got lost
            co_await _with.Inbox.DeleteMessage(each);
        // The inbox decides, not the result of the second try.
        if (_with.Inbox.Message<FriendRequestMessage>(each))
            co_return _with.Online.SayItFailed(); // the server may still have it
    }
    RemoveAnswered();
    _with.Screen.RefreshSocialNotifications();
}

} // namespace Vorsk::World
