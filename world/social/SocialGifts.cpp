/*
 * Lets the player take the gifts and lives that friends have left. A touched gift is claimed by
 * ClaimAsync, which puts it into _opened; SocialBoosterReceivedFlow empties that queue, and
 * _showing holds at most one such flow, so the overlays do not cover each other. If a timed
 * booster was among the gifts, the flow ends on the home page, where a banner plays and the
 * multiplier is raised. Lives take a shorter way, through TakeLife, with no waiting.
 */
#include "world/social/SocialGifts.h"

#include "economy/ICurrencyInventory.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "levels/start/PlayPopupController.h"
#include "people/AlertManager.h"
#include "people/ExtraLifeManager.h"
#include "people/IUserProfileManager.h"
#include "people/SocialGiftManager.h"
#include "people/social/SocialContactView.h"
#include "people/social/SocialScreenView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/WorldUIController.h"
#include "world/social/SocialScreenController.h"
#include "world/yard/HomeScreenView.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <optional>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::ConsumableAmount;
using Shared::Online::UserProfile;

void SocialGifts::Start()
{
    _connections.push_back(_with.Contacts.OnGiftClicked.Connect([this](const UserProfile& sender)
                                                                { _tasks.Start(ClaimAsync(sender)); }));
    _connections.push_back(_with.Contacts.OnExtraLifeClicked.Connect([this](const UserProfile& sender)
                                                                     { TakeLife(sender.id); }));
}

Engine::Task<> SocialGifts::ClaimAsync(UserProfile sender)
{
    if (!_with.Gifts.HasReceivedGiftFrom(sender.id) || !co_await _with.Online.PassAsync())
        co_return;
    // Looked up after the online check, since the friend may have changed places or left the list
    // during it.
    if (const std::optional<int> place = _with.Screen.IndexOf(sender.id))
        _with.Contacts.FriendSlot(*place).giftBox->SetActive(false); // the server may take its time
    const std::optional<ConsumableAmount> gift = co_await _with.Gifts.ClaimGift(sender.id);
    _with.Screen.RefreshSocialGifts(); // also when another device was first
    _with.Screen.RefreshSocialNotifications();
    // No gift while the friend's is still waiting means that the claim failed, and the player is
    // told. If it is no longer waiting, there is nothing to report.
    if (!gift && _with.Gifts.HasReceivedGiftFrom(sender.id))
        _with.Online.SayItFailed();
    if (!gift)
        co_return;
    _with.Alerts.AddAlert(Shared::AlertType::GiftReceived, sender.id, _with.Profiles.LocalUserId());
    // The claim is already in the inventory here: with 5 owned now and a gift of 2, the player had
    // 3 before. Worked out before the gift is queued, so that later claims do not blur it.
    const std::int32_t owned = _with.Inventory.Amount(gift->Consumable) - gift->Amount;
    _opened.push_back({*gift, std::move(sender), owned});
    // A flow that is still in its loop will take the new gift from the queue by itself.
    if (_showing.IsEmpty())
        _showing.Start(SocialBoosterReceivedFlow());
}

// Who has gone home meanwhile sees his gifts there, unless he is busy.
Engine::Task<> SocialGifts::SocialBoosterReceivedFlow()
{
    const auto isAt = [this](MetaScreenId page) { return _with.Navigation.CurrentScreenId() == page; };
    const auto canLook = [this, isAt]
    { return isAt(MetaScreenId::Social) || (isAt(MetaScreenId::Home) && _with.HomeScreen.IsFree()); };
    // Goes on after a second even if the player still cannot look.
    co_await Engine::WaitAtMost(_with.Stage.Clock, 1s, canLook); // he may be on his way
    // Held to the end of the coroutine, so it covers the way home as well.
    const auto lock = _with.Input.DisableInput(Shared::StateLock::Social);
    bool hasTimedBooster = false;
    while (!_opened.empty())
    {
        const OpenedGift gift = std::move(_opened.front());
        _opened.pop_front();
        const bool isTimed = gift.Content.Consumable == Consumable::SocialBooster2;
        hasTimedBooster |= isTimed;
        // Asked anew for each gift, as the player may have left during the last one. A gift he
        // cannot look at is dropped from the queue unshown; it has been claimed long before.
        const bool isLooking = canLook();
        if (isLooking && isTimed)
            co_await _with.Page.giftOverlay->ShowUntilTouched(gift.Content, gift.Sender);
        else if (isLooking)
            co_await _with.Page.giftOverlayCollect->ShowCollected(gift.Content, gift.Sender,
                                                                  gift.OwnedBefore);
    }
    // Several timed boosters lead to a single trip home. A player who has gone to some third page
    // is not pulled away from it.
    if (hasTimedBooster && (isAt(MetaScreenId::Social) || isAt(MetaScreenId::Home)))
        co_await BringBoosterHomeAsync();
}

Engine::Task<> SocialGifts::BringBoosterHomeAsync()
{
    co_await _with.Navigation.NavigateTo(MetaScreenId::Home);
    Shared::MetaSwipe& banner = _with.Views.QuerySwipeView(SwipeType::SocialGift);
    banner.iconImage->SetEnabled(true); // an earlier one has flown away
    // Carries the task out of the callback, which runs while the banner plays. Both sides share
    // it, so it lives as long as either needs it.
    const auto raising = std::make_shared<std::optional<Engine::Task<>>>();
    co_await banner.PlaySocialBooster2([this, raising]
                                       { raising->emplace(_tasks.Run(RaiseMultiplierAsync())); });
    // Relies on the banner having called back before it finished, since the optional is opened
    // without a check.
    co_await std::move(**raising);
}

Engine::Task<> SocialGifts::RaiseMultiplierAsync()
{
    Engine::Image& icon = *_with.Views.QuerySwipeView(SwipeType::SocialGift).iconImage;
    Engine::Task<> flight = _with.Effects.GiftSocialBoosterSequence(icon.Owner().Get<Engine::Rect>());
    // The icon goes dark before the wait, so it does not stay on the banner during the flight.
    icon.SetEnabled(false);
    co_await std::move(flight);
    // Collected after the flight, so the number changes when the booster arrives. A result of 2
    // sets the multiplier up; another, such as 3, goes through IncreaseMultiplier.
    const int multiplier = _with.PlayPopup.CollectMultiplier(1);
    if (multiplier == 2)
        _with.HomeScreen.SetupMultiplier(multiplier);
    else
        _with.HomeScreen.IncreaseMultiplier(multiplier);
}

void SocialGifts::TakeLife(std::int64_t friendId)
{
    // The life is taken before the friend is looked up, so it counts even if he has left the list.
    // The place matters just for the animations.
    const bool isTaken = _with.ExtraLives.TryConsumeExtraLife(friendId);
    const std::optional<int> place = _with.Screen.IndexOf(friendId);
    if (!place)
        return;
    if (!isTaken)
        return _with.Contacts.TriggerLivesFullAnimation(*place);
    constexpr int farthest = 10;
    Shared::SocialScreenSlotView& slot = _with.Contacts.FriendSlot(*place);
    slot.ToggleExtraLife(false, true);
    // Place 10 is asked for however many friends there are, so FriendSlot has to have an answer
    // for it.
    _with.Contacts.livesPanel->TriggerExtraLifeGainedAnimation(slot, _with.Contacts.FriendSlot(farthest));
    _with.Screen.RefreshExtraLives(); // the others may be too many now
}

} // namespace Vorsk::World
