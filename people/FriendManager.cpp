/*
 * Keeps the lists of friends and pending friends in step with the server, and beside them the
 * profiles that belong to the ids. Each update of the storage starts PopulateDataAsync, which
 * fetches the profiles and raises OnFriendsUpdated, and deletes inbox requests from those who are
 * friends by now. RequestAsync and RemoveAsync ask the server first and edit the stored lists only
 * after it has agreed or the outcome is otherwise known. The account can change during a wait, so
 * PopulateDataAsync and AddPendingAsync compare the user id before they put profiles in.
 */
#include "people/FriendManager.h"

#include "analytics/events/Meta.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"
#include "people/IUserProfileManager.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

std::vector<std::int64_t> IdsOf(const std::vector<PlayerFriendship>& friendships)
{
    std::vector<std::int64_t> ids(friendships.size());
    std::ranges::transform(friendships, ids.begin(), &PlayerFriendship::id);
    return ids;
}

bool Has(const std::vector<PlayerFriendship>& friendships, std::int64_t userId)
{
    return std::ranges::find(friendships, userId, &PlayerFriendship::id) != friendships.end();
}

// The server doesn't say whose places are taken.
FriendshipResult ReasonOf(ErrorCode refusal, bool hasFreeSlots)
{
    if (refusal == ErrorCode::TooManyPendingFriendRequests || refusal == ErrorCode::RequestLimitReached)
        return FriendshipResult::TooManyRequests;
    if (refusal != ErrorCode::NoFreeFriendSlots)
        return FriendshipResult::Failed;
    // With a free place on this side, the refusal can only mean that the other's list is full.
    return hasFreeSlots ? FriendshipResult::OtherHasNoFreeSlots : FriendshipResult::NoFreeFriendSlots;
}

std::vector<UserProfile> Available(const std::vector<std::optional<UserProfile>>& profiles)
{
    // Ids without a profile are left out, so the result may be shorter than the list of friends.
    std::vector<UserProfile> available;
    for (const std::optional<UserProfile>& profile : profiles)
        if (profile)
            available.push_back(*profile);
    return available;
}

} // namespace

FriendManager::FriendManager(IMutableStorage<PlayerFriends>& storage, IUserProfileManager& players,
                             IRPCHandler& rpcHandler, IInboxManager& inbox, Dorvik::Events::Meta& tracking,
                             const ICurrentUser& user)
    : _storage(storage)
    , _players(players)
    , _rpcHandler(rpcHandler)
    , _inbox(inbox)
    , _tracking(tracking)
    , _user(user)
    , _profiles(user)
{
    LoadOrReset(_storage);
    // Connected after the first load, so an update raised during it isn't heard here;
    // PopulateOfflineData fills the profiles for that load instead.
    _dataUpdated = _storage.OnDataUpdated.Connect(
        [this](const PlayerFriends&)
        {
            _tasks.Start(PopulateDataAsync());
            ForgetRequestsOfFriends();
        });
    PopulateOfflineData();
    _profileUpdated =
        _players.OnUserProfileUpdated.Connect([this](const UserProfile& player) { Update(player); });
    _inboxLoaded = _inbox.OnInboxLoaded().Connect([this] { HearOfAnswers(); });
}

bool FriendManager::IsFriend(std::int64_t userId) const
{
    return Has(Friends(), userId);
}

bool FriendManager::IsPendingFriend(std::int64_t userId) const
{
    return Has(PendingFriends(), userId);
}

int FriendManager::GetAvailableFriendSlots() const
{
    // Pending ones take places too: 3 friends and 2 pending leave MaxFriends - 5. Longer lists
    // make it negative, so RequestAsync tests <= 0 and > 0.
    return MaxFriends - static_cast<int>(Friends().size() + PendingFriends().size());
}

void FriendManager::PopulateOfflineData()
{
    *_profiles = {.Friends = UserIdListToProfiles(_players, IdsOf(Friends())),
                  .Pending = UserIdListToProfiles(_players, IdsOf(PendingFriends()))};
}

Engine::Task<> FriendManager::PopulateDataAsync()
{
    // Numbers the runs, so that the latest wins: if a second starts while the first waits, the
    // first finds 2 instead of 1 and drops its profiles.
    const int population = ++_populations;
    const std::int64_t player = _user.UserId();
    // Both lists of ids are read before the first wait, so they show the same state of the
    // storage.
    Engine::Task<std::vector<std::optional<UserProfile>>> pending =
        _players.FindUserProfiles(IdsOf(PendingFriends()));
    Profiles found{.Friends = Available(co_await _players.FindUserProfiles(IdsOf(Friends())))};
    found.Pending = Available(co_await std::move(pending));
    if (population != _populations || player != _user.UserId())
        co_return; // the lists have changed meanwhile
    *_profiles = std::move(found);
    OnFriendsUpdated.Raise();
}

Engine::Task<FriendshipResult> FriendManager::RequestAsync(std::int64_t userId, bool fromCode,
                                                           std::string inviteOrigin)
{
    if (GetAvailableFriendSlots() <= 0 && !IsPendingFriend(userId)) // who has his place already
        co_return FriendshipResult::NoFreeFriendSlots;
    const bool wasPending = IsPendingFriend(userId);
    const Result<Response> answer = co_await ForSamePlayer(
        _user, _rpcHandler.FriendService.SendFriendRequest({.userId = userId, .fromCode = fromCode}));
    if (answer.IsInDoubt)
    {
        co_await RefreshFriends(); // the server tells whether it has arrived
        // Someone who was pending before proves nothing about this request, so for him only a
        // friendship counts as success.
        if (IsFriend(userId) || (IsPendingFriend(userId) && !wasPending))
            co_return FriendshipResult::Success;
    }
    if (answer.HasError())
        co_return FriendshipResult::ConnectionError;
    const ErrorCode refusal = answer.Value.value_or(Response()).error;
    if (refusal == ErrorCode::AlreadyFriends || refusal == ErrorCode::NoFreeFriendSlots)
        co_await RefreshFriends(); // since the player was on another device
    // The slots are counted after the refresh above, or old lists could blame the other player for
    // the player's own full list.
    if (refusal != ErrorCode::NoError)
        co_return ReasonOf(refusal, GetAvailableFriendSlots() > 0);

    _tasks.Start(ForgetRequestsAsync(userId));
    // Asked again, since the lists may have changed during the wait; who is already pending isn't
    // added twice below.
    const bool isPending = IsPendingFriend(userId);
    _tracking.SocialInviteSent(isPending && fromCode ? "Code" : "Default", userId, inviteOrigin);
    if (!isPending)
        co_await AddPendingAsync(userId);
    co_await RefreshFriends();
    co_return FriendshipResult::Success;
}

// The list shows the request before the server tells it.
Engine::Task<> FriendManager::AddPendingAsync(std::int64_t userId)
{
    // Stored before the profile is looked up, so that the slot counts as taken at once. The fields
    // since and type keep their defaults here.
    _storage.Data().pending.push_back({.id = userId});
    _storage.Save();
    const std::int64_t player = _user.UserId();
    const DeferredProfile deferred = _players.FindUserProfile(userId);
    std::optional<UserProfile> profile = co_await deferred->Result();
    if (profile && player == _user.UserId())
        _profiles->Pending.push_back(*std::move(profile));
    OnFriendsUpdated.Raise();
}

// The server makes friends too, also of who has asked before.
void FriendManager::ForgetRequestsOfFriends()
{
    for (const PlayerFriendship& friendship : Friends())
        _tasks.Start(ForgetRequestsAsync(friendship.id));
}

// Who is asked back has his answer, also when that was done on his card or by his code.
Engine::Task<> FriendManager::ForgetRequestsAsync(std::int64_t userId)
{
    // Collected first and awaited after the loop, so that no wait falls into the walk over the
    // messages.
    std::vector<Engine::Task<std::optional<bool>>> deletions;
    for (const auto& [id, request] : _inbox.Messages<FriendRequestMessage>())
        if (request.fromUserId == userId && request.operation == FriendRequestOperation::Requested)
            deletions.push_back(_inbox.DeleteMessage(id));
    // Nothing from him means no event; ForgetRequestsOfFriends comes here for each friend at each
    // update.
    if (deletions.empty())
        co_return;
    for (Engine::Task<std::optional<bool>>& deletion : deletions)
        co_await std::move(deletion);
    OnFriendsUpdated.Raise();
}

// The other may have ended it before, or be gone.
Engine::Task<bool> FriendManager::RemoveAsync(std::int64_t userId)
{
    const Result<Response> answer =
        co_await ForSamePlayer(_user, _rpcHandler.FriendService.RemoveFriend({userId}));
    if (answer.IsInDoubt)
        co_await RefreshFriends();
    // With an answer, the server's word that there is no friendship or no such user counts as
    // done. Without one, he must be gone from both refreshed lists: if he is still found there
    // after a timeout, the result is false and he stays.
    const bool isOver = answer.Value ? answer.Value->error == ErrorCode::NoFriendshipExist ||
                                           answer.Value->error == ErrorCode::NoSuchUser
                                     : answer.IsInDoubt && !IsFriend(userId) && !IsPendingFriend(userId);
    if (!HasSucceeded(answer) && !isOver)
        co_return false;
    const auto isRemoved = [userId](const auto& player) { return player.id == userId; };
    std::erase_if(_storage.Data().list, isRemoved);
    std::erase_if(_storage.Data().pending, isRemoved);
    _storage.Save();
    std::erase_if(_profiles->Friends, isRemoved);
    std::erase_if(_profiles->Pending, isRemoved);
    OnFriendsUpdated.Raise();
    _tracking.SocialFriendRemoved(userId);
    _storage.Load();
    co_return true;
}

// Who gets on does so in the lists too.
void FriendManager::Update(const UserProfile& player)
{
    // Replaces in place where the id is found and adds nobody, so updates of other players pass
    // by.
    for (std::vector<UserProfile>* profiles : {&_profiles->Friends, &_profiles->Pending})
        std::ranges::replace(*profiles, player.id, player, &UserProfile::id);
}

// A friend who asks has his answer already, or has ended the friendship since. The server knows.
void FriendManager::HearOfAnswers()
{
    const auto requests = _inbox.Messages<FriendRequestMessage>();
    // An open request from a stranger changes no list, so it causes no load; an answer, or a
    // request from someone listed as a friend, does.
    if (std::ranges::any_of(requests,
                            [this](const auto& request)
                            {
                                return request.second.operation != FriendRequestOperation::Requested ||
                                       IsFriend(request.second.fromUserId);
                            }))
        _storage.Load();
}

} // namespace Vorsk::Shared
