/*
 * Runs the friends' page: it orders friends, invitations and free slots, plays what is new when
 * the player arrives, and keeps tabs, gifts, lives and alert counts up to date. Events from
 * friends, profiles, inbox and navigation lead to RefreshFriendSlots, which rebuilds _profiles and
 * the slots. A friend's index in _profiles is also his slot number, and much of the code depends
 * on that. BackToSocial starts the arrival, which records the levels seen, so that the same
 * progress isn't shown twice. While a tutorial runs, the slots are left as they are.
 */
#include "world/social/SocialScreenController.h"

#include "analytics/events/Meta.h"
#include "core/storage/Backend.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/stage/Stage.h"
#include "online/IInboxManager.h"
#include "people/BackToSocialManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/SocialGiftManager.h"
#include "people/UserProfileExtensions.h"
#include "people/social/SocialContactRequestView.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "world/cards/SocialProfileController.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/NavBarView.h"
#include "world/screens/OnlineCheck.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <set>
#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::Online::FriendRequestMessage;
using Shared::Online::FriendshipType;
using Shared::Online::PetType;
using Shared::Online::UserProfile;

void SocialScreenController::Start()
{
    // No event is connected here. That happens in OpenPage, when _page calls it.
    _page.Start(_with.Screen.tabs->Owner(), *_with.Screen.metaScreenLocked, [this] { OpenPage(); });
}

void SocialScreenController::OpenPage()
{
    const auto keep = [this](Engine::Connection connection)
    { _connections.push_back(std::move(connection)); };
    // Set before the events are connected, or the first update of the friends would look like a
    // change of account.
    _player = _with.Profiles.LocalUserId();
    keep(_with.Friends.OnFriendsUpdated.Connect(
        [this]
        {
            FollowFriends();
            // What other tabs still show was meant for somebody else.
            const std::int64_t player = _with.Profiles.LocalUserId();
            // True once after a change of account: with 5 stored and 9 now logged in, 9 is stored
            // and the Friends tab shown. FollowFriends has run before, so the list is already the
            // new player's.
            if (std::exchange(_player, player) != player)
                ShowTab(SocialTab::Friends);
        }));
    keep(_with.Inbox.OnInboxLoaded().Connect([this] { RefreshSocialNotifications(); }));
    keep(_with.Profiles.OnUserProfileUpdated.Connect([this](const UserProfile&) { FollowFriends(); }));
    keep(_with.Gifts.OnGiftStateUpdated.Connect([this] { RefreshSocialGifts(); }));
    keep(_with.Inventory.CurrencyChanged.Connect(
        [this](Consumable consumable, std::int32_t, std::int32_t)
        {
            if (consumable == Consumable::SocialCoin)
                RefreshSocialCoins();
        }));
    // Coming here has two halves. At the start of the way old marks are hidden and profiles asked
    // for; at its end the arrival is played, when the player can see it.
    keep(_with.Navigation.OnNavigationFinished.Connect(
        [this](MetaScreenId page)
        {
            if (page == MetaScreenId::Social)
                BackToSocial();
        }));
    keep(_with.Navigation.OnNavigationStarted.Connect(
        [this](MetaScreenId page)
        {
            if (page != MetaScreenId::Social)
                return;
            HideMarks();
            AskHowFriendsAre();
        }));
    // He may have put his phone aside here, and nobody has told him since who got on.
    keep(_with.Connection.OnConnected.Connect(
        [this]
        {
            if (_with.Navigation.CurrentScreenId() == MetaScreenId::Social)
                AskHowFriendsAre();
        }));
    keep(_with.Contacts.OnRemovePendingClicked.Connect(
        [this](const UserProfile& player) { _tasks.Start(TakeBackInvitationAsync(player.id)); }));
    keep(_with.Contacts.OnContactClicked.Connect([this](const UserProfile& player) { ShowCard(player); }));
    keep(_with.Contacts.OnAvailableSlotClicked.Connect(
        [this]
        {
            // A free slot on the Revenge tab leads to the friends if one of them can be lured. In
            // all other cases it leads to the search for new players.
            const auto canBeLured = [this](const UserProfile& player)
            { return _with.Cards.CanBeLured(player); };
            const bool hasTarget = _tab == SocialTab::Revenge && std::ranges::any_of(_profiles, canBeLured);
            ShowTab(hasTarget ? SocialTab::Friends : SocialTab::Search);
        }));
    // The values of SocialTab must match the order of the tabs, as the index is cast both here and
    // in ShowTab.
    keep(
        _with.Screen.tabs->OnTabClicked().Connect([this](int tab) { ShowTab(static_cast<SocialTab>(tab)); }));
    _with.Screen.tabs->SetTab(0);
    SocialStartTracking();
    _tasks.Start(StartOffsetAsync());
}

Engine::Task<> SocialScreenController::StartOffsetAsync()
{
    co_await _with.Stage.Clock.NextFrame();
    co_await _with.Stage.Clock.NextFrame();
    FollowFriends();
    RefreshSocialCoins();
}

// The window is free at once. If it waited for the server, the next tap would meet who is asked after him.
Engine::Task<> SocialScreenController::TakeBackInvitationAsync(std::int64_t userId)
{
    // RefreshFriendSlots leaves out the ids in this set, so the invitation is gone from the page
    // while the server is still being asked.
    _takenBack.insert(userId);
    RefreshFriendSlots();
    if (co_await _with.Online.PassAsync() && !co_await _with.Friends.RemoveFriend(userId))
        _with.Online.SayItFailed();
    // From here on the friend manager's list counts again. If the invitation couldn't be taken
    // back, it returns to its slot.
    _takenBack.erase(userId);
    RefreshFriendSlots();
}

void SocialScreenController::ShowCard(const UserProfile& player)
{
    // While a gift is being sent, a tap on a friend has another meaning than opening his card.
    if (_with.Contacts.Mode != Shared::SocialContactViewMode::Normal)
        return;
    _with.Tracking.UiInteraction("SocialProfile", "Clicked");
    _with.Cards.Show(player);
}

void SocialScreenController::ShowTab(SocialTab tab)
{
    // Stored first and raised last, so listeners to OnTabShown find the new tab already in place.
    _tab = tab;
    _with.Screen.tabs->SetTab(static_cast<int>(tab));
    if (tab == SocialTab::Friends)
        BackToSocial();
    OnTabShown.Raise(tab);
}

// The result is a slot number as well, since friends fill the first slots in the order of
// _profiles. It is empty when he is no longer a friend.
std::optional<int> SocialScreenController::IndexOf(std::int64_t userId) const
{
    const auto found = std::ranges::find(_profiles, userId, &UserProfile::id);
    return found == _profiles.end() ? std::nullopt : std::optional(int(found - _profiles.begin()));
}

bool SocialScreenController::HoldsLifeOf(std::int64_t userId) const
{
    const auto& lives = _with.ExtraLives.ExtraLives();
    return std::ranges::find(lives, userId, &Shared::Online::PlayerId::id) != lives.end();
}

// Who moves in or gets on before the player's eyes is shown at once, others when he comes.
void SocialScreenController::FollowFriends()
{
    // The alerts are counted on _profiles, so the refresh must come first.
    RefreshFriendSlots();
    if (!_runningTutorial && _with.Navigation.CurrentScreenId() == MetaScreenId::Social &&
        _with.Seen.CalculateNumAlerts(_profiles) > 0)
        BackToSocial();
}

void SocialScreenController::RefreshFriendSlots()
{
    if (_runningTutorial)
        return;
    _profiles = _with.Friends.FriendProfiles();
    // Highest level first. The stable sort keeps friends of equal level in the order the manager
    // gives them: levels 12, 30, 12 become 30, 12, 12, with the two twelves not swapped.
    std::ranges::stable_sort(_profiles, std::greater(), &UserProfile::level);
    // Invitations go behind the friends, never between them, or places would no longer match
    // _profiles.
    std::vector<UserProfile> players = _profiles;
    std::ranges::copy_if(_with.Friends.PendingFriendProfiles(), std::back_inserter(players),
                         [this](const UserProfile& player) { return !_takenBack.contains(player.id); });
    const PetType team = Shared::TeamOf(_with.Profiles.PlayerUserProfile());
    const int taken = int(players.size());
    // The slots must exist before they are arranged and filled.
    _with.Contacts.EnsureCapacity(taken);
    Arrange(_with.Contacts.friendSlotByIndex, players);
    // With three friends and two invitations, places 0 to 2 hold friends, 3 and 4 invitations, 5
    // is offered as free, and the rest are not.
    for (int place = 0; place < _with.Contacts.FriendSlotCount(); ++place)
        if (place < std::ssize(_profiles))
        {
            const UserProfile& player = players[std::size_t(place)];
            const std::int64_t seen = _with.Seen.LastSeenLevel(player.id);
            _with.Contacts.SetSlotData(place, team, player, seen);
            // A friend never seen keeps his place but stays hidden until ArriveAsync or
            // RevealFirstFriend brings him in.
            if (seen == Shared::BackToSocialManager::NeverSeen)
                _with.Contacts.ToggleSlotAvailable(place, false);
        }
        else if (place < taken)
            _with.Contacts.SetPendingSlotData(place, players[std::size_t(place)]);
        else
            _with.Contacts.ToggleSlotAvailable(place, place == taken);
    RefreshExtraLives();
    RefreshSocialGifts();
    OnFriendSlotsRefreshed.Raise();
    RefreshSocialNotifications();
}

void SocialScreenController::RefreshExtraLives()
{
    // The slots serve for choosing who gets the gift, so the lives stay untouched until a later
    // refresh.
    if (_with.Contacts.Mode == Shared::SocialContactViewMode::SendGift)
        return;
    for (int place = 0; place < std::ssize(_profiles); ++place)
        _with.Contacts.FriendSlot(place).ToggleExtraLife(HoldsLifeOf(_profiles[std::size_t(place)].id),
                                                         _with.Lives.HasMaxLives() ||
                                                             _with.Lives.InfiniteLives);
}

// Elsewhere they wait for the player's arrival.
void SocialScreenController::RefreshSocialGifts()
{
    // Anywhere else this turns the marks off instead of leaving them. ArriveAsync calls it again
    // at the end to put them on.
    const bool isHere = _with.Navigation.CurrentScreenId() == MetaScreenId::Social &&
                        _with.Contacts.Mode == Shared::SocialContactViewMode::Normal;
    for (int place = 0; place < std::ssize(_profiles); ++place)
        _with.Contacts.FriendSlot(place).ToggleGiftReceived(
            isHere && _with.Gifts.HasReceivedGiftFrom(_profiles[std::size_t(place)].id));
}

void SocialScreenController::HideMarks()
{
    for (int place = 0; place < std::ssize(_profiles); ++place)
        _with.Contacts.FriendSlot(place).HideAllGiftStates();
}

void SocialScreenController::AskHowFriendsAre()
{
    // Nothing is awaited. Updated profiles reach the slots through OnUserProfileUpdated and
    // FollowFriends.
    for (const auto& friendship : _with.Friends.Friends())
        _with.Profiles.RefreshUserProfile(friendship.id);
}

void SocialScreenController::RefreshSocialCoins()
{
    _with.Contacts.SetSocialCoins(_with.Inventory.Amount(Consumable::SocialCoin));
}

void SocialScreenController::BackToSocial()
{
    // Two arrivals would animate the same slots. The old one ends even if no new one follows, as
    // on another tab.
    _arrival.End();
    // On another tab he wouldn't see it.
    if (!_profiles.empty() && _with.Contacts.friendListContainer->IsActive())
        _arrival.Start(ArriveAsync());
}

// The list may change while one after the other is shown.
Engine::Task<> SocialScreenController::ArriveAsync()
{
    // A copy, because RefreshFriendSlots replaces _profiles while this task waits. It isn't empty,
    // as BackToSocial has checked, so front() is valid.
    const std::vector<UserProfile> friends = _profiles;
    // Asked before the loop records new levels.
    const bool hasNewLeader = _with.Seen.IsNewLeader(friends.front());
    HideMarks();
    std::vector<UserProfile> advanced;
    // There is no wait in this loop, so places in the copy still match the slots.
    for (int place = 0; place < std::ssize(friends); ++place)
    {
        const UserProfile& player = friends[std::size_t(place)];
        const std::int64_t seen = _with.Seen.LastSeenLevel(player.id);
        if (seen == Shared::BackToSocialManager::NeverSeen)
            _tasks.Start(_with.Contacts.ShowContactAnimate(place));
        else
        {
            _with.Contacts.FriendSlot(place).ToggleUnlocked();
            _with.Contacts.TriggerSocialShowAnimation(place);
        }
        // With level 10 seen and 12 reached, the label is left to the progress animation below.
        // With 12 seen, it is set at once.
        if (seen < player.level)
            advanced.push_back(player);
        else
            _with.Contacts.FriendSlot(place).SetLevelLabel(player.level);
        // Recorded before the animation, so an arrival that starts over doesn't count the friend
        // as advanced again.
        _with.Seen.RecordLastSeenLevel(player.id, player.level);
    }
    // Each animation takes time in which the order may change, so the place is looked up anew. Who
    // has left the list is passed over.
    for (const UserProfile& player : advanced)
        if (const auto place = IndexOf(player.id))
            co_await _with.Contacts.AnimateBackToSocialProgress(*place, player.level);
    if (hasNewLeader)
    {
        _with.Contacts.TriggerNewLeaderAnimation();
        co_await _with.Stage.Clock.DelayAsync(400ms);
    }
    // HideMarks cleared these at the start; they come back once the animations are over.
    RefreshExtraLives();
    RefreshSocialGifts();
    _with.Seen.CleanUp(_profiles);
    // What waits is counted before it counts as seen.
    RefreshSocialNotifications();
    _with.Gifts.MarkMessagesAsSeen();
}

Engine::Task<> SocialScreenController::RevealFirstFriend()
{
    if (_profiles.empty())
        co_return; // he has just ended the friendship
    const UserProfile player = _profiles.front();
    co_await _with.Contacts.ShowContactAnimate(0);
    // Without this record the next refresh would hide the slot again as one never seen.
    _with.Seen.RecordLastSeenLevel(player.id, player.level);
}

void SocialScreenController::RefreshSocialNotifications()
{
    // Ending the earlier count keeps its late answer from overwriting a newer one.
    _counting.End();
    _counting.Start(CountAsync());
}

// Who can't be found can't be answered either.
Engine::Task<> SocialScreenController::CountAsync()
{
    // Read before the wait below, since ArriveAsync marks the messages as seen right after asking
    // for this count.
    const int gifts = _with.Gifts.NumGiftRelatedRequests();
    std::set<std::int64_t> senders; // some ask twice
    for (const auto& [id, message] : _with.Inbox.Messages<FriendRequestMessage>())
        if (message.operation == Shared::Online::FriendRequestOperation::Requested)
            senders.insert(message.fromUserId);
    // If 7 asks twice and 9 once, two players are looked up. Should 9 not be found, one request
    // counts, and with two gifts the navigation bar gets 3.
    const auto known = co_await _with.Profiles.FindUserProfiles({senders.begin(), senders.end()});
    const int requests =
        int(std::ranges::count_if(known, [](const auto& sender) { return sender.has_value(); }));
    _with.NavBar.UpdateAmountSocialAlerts(requests + gifts);
    _with.Requests.UpdateNotificationCount(requests);
    _with.Contacts.UpdateNotificationCount(gifts);
}

void SocialScreenController::SocialStartTracking()
{
    const auto& friends = _with.Friends.Friends();
    std::string ids = "[";
    for (const auto& friendship : friends)
        ids += std::to_string(friendship.id) + ",";
    // Counts the friends of one type. OpenPage calls for this report before the slots are filled,
    // so it reads the manager's list and not _profiles.
    const auto count = [&](FriendshipType type)
    { return std::ranges::count(friends, type, &Shared::Online::PlayerFriendship::type); };
    _with.Tracking.SocialStatus(std::ssize(friends), ids + "]", count(FriendshipType::Default),
                                count(FriendshipType::Code), count(FriendshipType::Assigned),
                                std::ssize(_with.SaveLure.GetRevengeTargets()));
}

} // namespace Vorsk::World
