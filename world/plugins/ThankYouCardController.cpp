#include "world/plugins/ThankYouCardController.h"

#include "core/audio/AudioService.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/social/ThankYouCardView.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeSequenceHandler.h"

#include <utility>

namespace Vorsk::World
{

using Shared::Friendship;
using Shared::FriendshipResult;
using Shared::Online::UserProfile;

Engine::Task<> ThankYouCardController::Preload()
{
    co_await _popups.LoadAsync<Shared::ThankYouCardView>();
}

Engine::Task<> ThankYouCardController::StartThankYouCardSequence(std::vector<UserProfile> savedPetsUsers,
                                                                 std::function<void()> changeHome)
{
    if (savedPetsUsers.empty())
        co_return changeHome();
    const auto card = co_await _popups.LoadAsync<Shared::ThankYouCardView>();
    std::vector<Shared::ThankfulPlayer> helped;
    for (UserProfile& player : savedPetsUsers)
    {
        const Friendship bond = player.id < 0                         ? Friendship::None // exists only here
                                : _friends.IsFriend(player.id)        ? Friendship::Friend
                                : _friends.IsPendingFriend(player.id) ? Friendship::Asked
                                                                      : Friendship::CanBeAsked;
        helped.push_back({std::move(player), bond});
    }
    const bool showPlayers =
        _features.HasUnlocked(Shared::FeatureId::Neighbor1, false) && _friends.GetAvailableFriendSlots() > 0;
    const Engine::Connection requests = card->OnRequestClicked.Connect(
        [this, card](const UserProfile& player) { _tasks.Start(RequestAsync(*card, player)); });

    co_await TravelAsync(true);
    changeHome();
    _audio.PlayEvent(Audio::AudioEvents::ThankYouScreenStart);
    co_await card->StartThankYouCardSequence(Shared::TeamOf(_profiles.PlayerUserProfile()), std::move(helped),
                                             showPlayers);
    _audio.PlayEvent(Audio::AudioEvents::ThankYouScreenTransitionBack);
    co_await TravelAsync(false);
}

Engine::Task<> ThankYouCardController::TravelAsync(bool isThere)
{
    const Shared::DeferredAction lock = _input.DisableInput(Shared::StateLock::Home);
    const Shared::DeferredAction hurry = _fastForward.Allow();
    co_await _scenes.PlayThankYouCardTransition(isThere);
}

// Without an answer the player may ask again.
Engine::Task<> ThankYouCardController::RequestAsync(Shared::ThankYouCardView& card, UserProfile player)
{
    if (!co_await _online.PassAsync())
        co_return;
    switch (co_await _friends.SendFriendRequest(player.id, false, "Thank you card"))
    {
    case FriendshipResult::Success:
        co_return card.SetFriendship(player.id, Friendship::None);
    case FriendshipResult::Failed:
    case FriendshipResult::OtherHasNoFreeSlots:
    case FriendshipResult::TooManyRequests:
        co_return card.SetFriendship(player.id, Friendship::Failed);
    case FriendshipResult::NoFreeFriendSlots:
        co_return co_await _views.slotsFullPopup->Show();
    case FriendshipResult::ConnectionError:
        _online.SayItFailed();
    }
}

} // namespace Vorsk::World
