/*
 * Loads the profile card on first use, fills it for one player and carries out what its buttons
 * ask. ShowAsync sets _currentProfile, and Fill, Offer and the handlers made in Listen read it
 * from there, so it has to be set before they draw. Updates of profiles and friends and a new
 * connection refresh the card later. The friend and revenge tasks copy the player's id before they
 * wait and compare it afterwards, because one view serves whichever player is opened next.
 */
#include "world/cards/SocialProfileController.h"

#include "analytics/events/Meta.h"
#include "core/storage/Backend.h"
#include "engine/base/Timeout.h"
#include "engine/stage/Stage.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IFriendManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserProfileManager.h"
#include "people/UserStatsManager.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "people/pets/creator/PetCreatorController.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeView.h"

#include <chrono>
#include <memory>
#include <optional>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FriendshipResult;
using Shared::Online::Statistic;
using Shared::Online::UserProfile;
using Shared::Online::UserStats;

namespace
{

constexpr auto patience = 500ms; // with a slow server

} // namespace

Engine::Task<> SocialProfileController::ShowAsync(UserProfile profile)
{
    // The view is kept after the first opening, so this runs once it is missing and not at every
    // Show. Listen has to come after the load because it takes the buttons from the view.
    if (!_view)
    {
        _view = co_await _with.Popups.LoadAsync<Shared::PlayerProfileView>();
        Listen();
    }
    // An update for the shown id that comes later reaches the card through the
    // OnUserProfileUpdated handler in Listen.
    if (!IsOwn(profile.id))
        _with.Profiles.RefreshUserProfile(profile.id);
    const DeferredStats stats = FindStats(profile.id);
    try
    {
        // Stats that are already there cost no wait. Otherwise the card is held back for 500 ms at
        // most, then opens without them, and Follow fills them in when they arrive.
        if (!stats->CurrentValue())
            co_await Engine::WithTimeout(_with.Stage.Clock, patience, stats->Result());
    }
    catch (const Engine::TimeoutError&) // they come when the card is open
    {
    }
    // No wait from here on, so that all of the card is about one player.
    // The list that it was opened from may be older.
    _currentProfile = _with.Profiles.FindUserProfile(profile.id)->CurrentValue().value_or(profile);
    // Reads _currentProfile, so it must stay below the assignment.
    Fill();
    // The view still holds what the last player left in it. Empty stats go in first, or those
    // figures could stand beside the new name until Follow brings others.
    _view->UpdateStats({});
    Follow(*stats);
    _view->Show();
    _with.Tracking.UiInteraction("SocialProfile", "Opened");
}

// There is one _statsKnown, so a new call puts its subscription in the place of the one for the
// player shown before. An empty answer leaves the figures as they are.
void SocialProfileController::Follow(Shared::IDeferred<std::int64_t, UserStats>& stats)
{
    _statsKnown = stats.Then(
        [this](std::int64_t, const std::optional<UserStats>& known)
        {
            if (known)
                _view->UpdateStats(*known);
        });
}

SocialProfileController::DeferredStats SocialProfileController::FindStats(std::int64_t userId) const
{
    using Known = Shared::Direct<std::int64_t, UserStats>;
    // The player's own stats are at hand, so they are wrapped to look like a looked-up answer and
    // ShowAsync can treat both alike.
    if (IsOwn(userId))
        return std::make_shared<Known>(userId, _with.Stats.PlayerUserStats());
    // This id gets fixed figures and is never looked up.
    if (userId == Shared::UserProfileManager::OnboardingNemesisId)
        return std::make_shared<Known>(userId, UserStats{{{Statistic::FirstTry, 98},
                                                          {Statistic::PetsSaved, 28},
                                                          {Statistic::PetsLured, 36},
                                                          {Statistic::OwnPetSaved, 16},
                                                          {Statistic::OwnPetLured, 1}}});
    return _with.Stats.FindUserStat(userId);
}

// Runs once the view is loaded. The handlers outlast a single opening, so they read
// _currentProfile when they fire instead of capturing a player.
void SocialProfileController::Listen()
{
    const auto listen = [this](Shared::ButtonView& button, auto action)
    { _clicks.push_back(button.AddListener(std::move(action))); };
    // Turns a member coroutine into a click handler. Both edit buttons share _editing, so a click
    // on either does nothing while one editor is still at work.
    const auto edit = [this](auto change)
    {
        return [this, change]
        {
            if (_editing.IsEmpty())
                _editing.Start((this->*change)());
        };
    };
    _clicks.clear();
    listen(*_view->revengeButton, [this] { _tasks.Start(RevengeAsync()); });
    listen(*_view->addButton, [this] { _tasks.Start(AddFriendAsync()); });
    listen(*_view->removeButton, [this] { _tasks.Start(RemoveFriendAsync()); });
    // Only reports the closing; this handler does not hide the card itself.
    listen(*_view->closeButton, [this] { _with.Tracking.UiInteraction("SocialProfile", "Closed"); });
    listen(*_view->avatarEditButton, edit(&SocialProfileController::EditAvatarAsync));
    listen(*_view->petEditButton, edit(&SocialProfileController::EditPetAsync));
    _profileChanged = _with.Profiles.OnUserProfileUpdated.Connect(
        [this](const UserProfile& profile)
        {
            // A hidden card can skip updates, because ShowAsync asks Profiles for the latest
            // record when it opens again.
            if (profile.id != _currentProfile.id || !_view->Owner().IsActive())
                return;
            _currentProfile = profile;
            _view->SetProfile(profile);
            _view->SetRevengeState(_with.SaveLure.IsRevengeTarget(profile.id));
        });
    _friendsChanged = _with.Friends.OnFriendsUpdated.Connect(
        [this]
        {
            // _isFriend is what Offer last drew. Comparing with it keeps changes that concern
            // other players from redrawing this card.
            if (_with.Friends.IsFriend(_currentProfile.id) != _isFriend)
                Offer(); // the other may have ended it, or begun it
        });
    _connected = _with.Connection.OnConnected.Connect(
        [this]
        {
            // Looks the stats up anew for the open card, in case they could not come while the
            // connection was down.
            if (_view->Owner().IsActive())
                Follow(*FindStats(_currentProfile.id));
        });
}

bool SocialProfileController::IsOwn(std::int64_t userId) const
{
    return userId == _with.Profiles.LocalUserId();
}

void SocialProfileController::Fill()
{
    const UserProfile& profile = _currentProfile;
    const bool isOwn = IsOwn(profile.id);
    _view->SetProfile(profile);
    _view->SetRevengeState(_with.SaveLure.IsRevengeTarget(profile.id));
    // The edit buttons need the player's own card and something to edit. EditPetAsync dereferences
    // the pet without checking it, so it relies on the pet button being hidden when HasValidPet
    // says no.
    _view->avatarEditButton->Owner().SetActive(isOwn && Shared::HasSetupProfile(&profile));
    _view->petEditButton->Owner().SetActive(isOwn && Shared::HasValidPet(&profile));
    Offer();
}

// What the player may do with whom the card shows.
void SocialProfileController::Offer()
{
    const UserProfile& profile = _currentProfile;
    const bool isOwn = IsOwn(profile.id);
    // Remembered for the OnFriendsUpdated handler, which calls Offer again only when this has
    // changed.
    _isFriend = _with.Friends.IsFriend(profile.id);
    const bool isPending = _with.Friends.IsPendingFriend(profile.id);
    const bool canBeAsked = !isOwn && !_isFriend && !isPending && profile.id >= 0; // others exist only here
    _view->ToggleFriendRequestSent(false);
    // While a request is pending, both the first and the second argument are false, so the player
    // is offered neither to ask nor to remove.
    _view->Offer(canBeAsked, _isFriend && !isPending, CanBeLured(profile));
}

// Judges the player it is given and not _currentProfile, so it can be asked about someone whose
// card is not open.
bool SocialProfileController::CanBeLured(const UserProfile& player) const
{
    return !IsOwn(player.id) && Shared::HasValidPet(&player) &&
           Shared::TeamOf(player) != Shared::TeamOf(_with.Profiles.PlayerUserProfile()) &&
           _with.Features.HasUnlocked(Shared::FeatureId::FirstLure, false) &&
           !_with.SaveLure.IsRevengeTarget(player.id);
}

// The card may show somebody else when the answer comes.
Engine::Task<> SocialProfileController::AddFriendAsync()
{
    const std::int64_t id = _currentProfile.id;
    // Off while the answer is awaited, so that a second click cannot send a second request.
    _view->addButton->SelfButton().IsInteractable = false;
    // Stays empty when PassAsync says no. Then neither the popup for full slots nor the failure
    // message below is shown.
    std::optional<FriendshipResult> result;
    if (co_await _with.Online.PassAsync())
        result = co_await _with.Friends.SendFriendRequest(id, false, "Profile card");
    if (result == FriendshipResult::NoFreeFriendSlots)
        _tasks.Start(_with.Views.slotsFullPopup->Show());
    else if (result && result != FriendshipResult::Success && !_with.Friends.IsFriend(id))
        _with.Online.SayItFailed(*result); // and no earlier try has made friends
    if (id != _currentProfile.id)
        co_return;
    _view->addButton->SelfButton().IsInteractable = true;
    if (result == FriendshipResult::Success)
        _view->ToggleFriendRequestSent(true);
}

Engine::Task<> SocialProfileController::RemoveFriendAsync()
{
    const std::int64_t id = _currentProfile.id;
    _view->removeButton->SelfButton().IsInteractable = false;
    // RemoveFriend is tried only after PassAsync has said yes, and the message is for a removal
    // that was tried and failed.
    if (co_await _with.Online.PassAsync() && !co_await _with.Friends.RemoveFriend(id))
        _with.Online.SayItFailed();
    if (id == _currentProfile.id)
        _view->removeButton->SelfButton().IsInteractable = true;
}

Engine::Task<> SocialProfileController::RevengeAsync()
{
    const std::int64_t id = _currentProfile.id;
    // When the target is not taken, the popup is all that follows: the card stays as it is and
    // OnNewRevengeTarget is not raised.
    if (!_with.SaveLure.AddRevengeTarget(id))
        co_return co_await _with.Views.slotsFullPopup->Show(
            Engine::LocalizedString{.Table = "Meta", .Key = "RevengeSlotsFullDescription"});
    _view->SetRevengeState(true);
    _view->revengeButton->SelfButton().IsInteractable = false;
    co_await _with.Stage.Clock.DelayAsync(1s);
    // This runs in _tasks, so opening another card does not end it. If that happened during the
    // second of waiting, the other card stays open, but the event is still raised.
    if (id == _currentProfile.id)
        _view->Hide();
    OnNewRevengeTarget.Raise();
}

Engine::Task<> SocialProfileController::EditAvatarAsync()
{
    // A reference and not a copy, so the calls after SaveAvatar read the record as it stands then,
    // not as it was before the editor opened.
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    Shared::AvatarEditorResult made =
        co_await _with.AvatarEditor.CreateOrUpdateAvatarAsync(player.name, player.avatar);
    if (!made.CreatedOrUpdated)
        co_return;
    _with.Profiles.SaveAvatar(std::move(made.Name), made.PlayerAvatar);
    _view->SetProfile(player);
    _with.TopArea.Show(player);
}

Engine::Task<> SocialProfileController::EditPetAsync()
{
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    const Shared::PetCreatorResult made = co_await _with.PetCreator.UpdatePetAsync(*player.pet);
    if (!made.CreatedOrUpdated)
        co_return;
    // Not awaited, so the card and the yard need not wait for the saving. It runs in App and not
    // in _tasks, because it has to go on when this controller is gone.
    _with.App.Start(_with.Profiles.SavePet(*made.PlayerPet));
    _view->SetProfile(player);
    // Takes the colours from the editor's result, since the saving may still be under way.
    _with.Yard.UpdateOwnPet(made.PlayerPet->colorId, made.PlayerPet->patternId);
}

} // namespace Vorsk::World
