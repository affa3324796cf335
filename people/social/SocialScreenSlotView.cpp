/*
 * Keeps one window in one of three looks, free, pending or with a friend, by switching the objects
 * that stand for them. SetContact fills the friend's look without showing it; ToggleUnlocked shows
 * it at once and UnlockAsync after a clip. Each change of look raises a shared counter, by which a
 * clip that is still awaited learns that it has been overtaken. Gifts, fire and sleep are laid
 * over the friend's look, and Arrange puts whole windows into the order of a list of players.
 */
#include "people/social/SocialScreenSlotView.h"

#include "core/DateTimeProvider.h"
#include "engine/base/Record.h"
#include "engine/stage/Tween.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::Shared
{

using Online::PetType;
using Online::UserProfile;

namespace
{

constexpr std::chrono::days inactiveThreshold{30};

// Screens leave out parts of a slot, so an unset one is skipped. An Object is switched itself, and
// a component through its owner.
template <class T>
void SetActive(const Engine::Ref<T>& part, bool state)
{
    if (!part)
        return;
    if constexpr (std::same_as<T, Engine::Object>)
        part->SetActive(state);
    else
        part->Owner().SetActive(state);
}

} // namespace

// He can be given another one.
void SocialScreenSlotView::OnCreate()
{
    // When the countdown ends, the sent gift goes and the face comes back.
    if (cooldownText)
        _cooledDown = cooldownText->TimeIsUp.Connect([this] { ToggleSentState(false, {}); });
}

void SocialScreenSlotView::ToggleEmptySlot()
{
    ToggleWithoutFriend(false);
}

// He may be on his way in, and would still arrive.
void SocialScreenSlotView::ToggleWithoutFriend(bool isPending)
{
    // An UnlockAsync that still waits for its clip finds another number afterwards and leaves this
    // look alone.
    ++_looks;
    const bool isArriving = anim && anim->IsPlaying();
    // The clip is taken to its end before the parts are switched and stopped after, so that the
    // switches have the last word over what it sets.
    if (isArriving)
        anim->SetTime(anim->Length());
    SetActive(emptySlotRect, !isPending);
    SetActive(contactItemRect, false);
    SetActive(pendingSlotRect, isPending);
    if (isArriving)
        anim->Stop();
}

void SocialScreenSlotView::ToggleUnlocked()
{
    ++_looks;
    SetActive(pendingSlotRect, false);
    SetActive(emptySlotRect, false);
    SetActive(contactItemRect, true);
    if (!anim)
        return;
    // Who was on his way in when the page went has arrived.
    anim->Play(animEmptyToContact);
    // Shows the last frame at once. After UnlockAsync the clip has just been there, and this
    // changes nothing to the eye.
    anim->SetTime(anim->Length());
}

Engine::Task<> SocialScreenSlotView::UnlockAsync()
{
    // If this is look 5 and TogglePending comes during the clip, the counter stands at 6, and the
    // friend isn't brought back over the pending look.
    const int look = ++_looks;
    SetActive(pendingSlotRect, false);
    co_await anim->PlayAndWaitAsync(animEmptyToContact);
    if (look == _looks)
        ToggleUnlocked();
}

void SocialScreenSlotView::TogglePending(const UserProfile& profile)
{
    // Arrange knows a window by this profile, so a pending one keeps its place in the order too.
    Profile = profile;
    ToggleWithoutFriend(true);
    pendingAvatarContainer->SetUserProfile(profile);
}

void SocialScreenSlotView::SetContact(PetType selfPetType, const UserProfile& profile, std::int64_t level)
{
    // Has to be read before the sleeper's background is switched off below. Who slept needs his
    // avatar set again even with the same face, or he would sleep on.
    const bool wasAsleep = bgImageInactive->Owner().IsActiveSelf();
    Profile = profile;
    SetTeam(selfPetType, PetTypeOf(profile));
    playerName->Content = NameOf(profile);
    SetLevelLabel(level);
    const Engine::DateTime now = _dates->UtcNow();
    SetOnline(IsOnline(profile, now));
    flagImage->Picture = GetFlagSprite(*_assets, profile.country);
    // Who only gets on goes on with what he does.
    if (!_avatar || _faceOf != profile.id || !Engine::RecordsEqual(_face, profile.avatar) || wasAsleep)
        SetAvatar(profile);
    SetActive(burnFx, false);
    SetActive(bgImageInactive, false);
    const std::chrono::milliseconds away(now.UnixMilliseconds() - profile.lastSeen);
    // Only whole days count: after 30 days and 23 hours he is still awake, and after 31 days he
    // sleeps. This comes after SetAvatar, whose frozen idle frame would otherwise replace the
    // sleep.
    if (std::chrono::floor<std::chrono::days>(away) > inactiveThreshold)
        SetInactiveAppearance();
}

void SocialScreenSlotView::SetAvatar(const UserProfile& profile)
{
    // A view can be updated only from one face to another. When either is missing, the old view is
    // destroyed and a new one made, which also serves who has no face.
    if (_avatar && _face && profile.avatar)
        _avatars->UpdateAvatarView(*profile.avatar, *_avatar);
    else
    {
        if (_avatar)
            _avatar->Owner().Destroy();
        _avatar = _avatars->GetAvatarViewUI(profile.avatar, *avatarContainer);
        _avatar->DisableRaycast();
    }
    // What SetContact compares with next time, to leave an unchanged avatar as it is.
    _faceOf = profile.id;
    _face = profile.avatar;
    if (_face)
        _avatar->FreezeAtFirstFrameOfIdleAnimation();
}

void SocialScreenSlotView::SetLevelLabel(std::int64_t level)
{
    levelLabel->Content = std::to_string(level);
}

void SocialScreenSlotView::SetTeam(PetType selfPetType, PetType otherPetType)
{
    // 0 is the player's own side, and 1 the other.
    const int team = selfPetType == otherPetType ? 0 : 1;
    for (const auto& part : {bgImage, bgImageInactive, onlineImage, flagFrame})
        part->SetSprite(team);
    // This one has a pair of pictures for each pet: 0 and 1 for dogs, 2 and 3 for the rest. To a
    // dog's owner, a cat is team 1 and gets picture 3; to a cat's owner it gets 2.
    teamImage->SetSprite(otherPetType == PetType::Dog ? team : team + 2);
}

void SocialScreenSlotView::SetOnline(bool isOnline)
{
    SetActive(onlineImage, isOnline);
    SetActive(light, isOnline);
}

void SocialScreenSlotView::Express(AvatarViewAnimation expression, bool loop)
{
    if (_avatar && _face)
        _avatar->Start(_avatar->PlayAnimationAsync(expression, loop, !loop, loop));
}

void SocialScreenSlotView::HideAllGiftStates()
{
    // A sent gift stays; ToggleSentState takes that away.
    SetActive(giftSpeechBubble, false);
    ToggleExtraLife(false, false);
}

void SocialScreenSlotView::ToggleExtraLife(bool state, bool smallIcon)
{
    // At most one of the two icons is on, and neither without state.
    SetActive(extraLifeIcon, state && !smallIcon);
    SetActive(extraLifeIconDisabled, state && smallIcon);
}

void SocialScreenSlotView::ToggleGiftReceived(bool state)
{
    SetActive(giftSpeechBubble, state);
    SetActive(giftBox, true);
}

void SocialScreenSlotView::ToggleSentState(bool state, Engine::DateTime::Duration remaining)
{
    // Zero stands for no countdown, and the text takes its place. The slot must have a
    // cooldownText, even to switch the state off.
    if (remaining != Engine::DateTime::Duration::zero())
        cooldownText->SetExpireTimeSpan(remaining);
    else
        cooldownText->SetText(_texts->GetMetaString("SocialGift_Sent"));
    // The gift takes the place of the face only where a friend is shown; a free or pending window
    // keeps its wrapper as it was.
    if (HasActiveFriend())
        SetActive(contactItemWrapper, !state);
    SetActive(giftSentState, state);
    if (state)
        SetActive(giftSpeechBubble, false);
}

void SocialScreenSlotView::ToggleBurn()
{
    Express(AvatarViewAnimation::Angry2, true);
    // SetContact puts the fire out again.
    SetActive(burnFx, true);
}

void SocialScreenSlotView::SetInactiveAppearance()
{
    SetActive(bgImageInactive, true);
    Express(AvatarViewAnimation::Sleeping, true);
}

void Arrange(std::vector<Engine::Ref<SocialScreenSlotView>>& slots, const std::vector<UserProfile>& players)
{
    // Places belong to positions in the list, not to windows, so they are noted before anything
    // moves.
    std::vector<Engine::Vec3f> places;
    for (const auto& slot : slots)
        places.push_back(slot->Owner().LocalPosition);

    const auto placeOf = [&](const Engine::Ref<SocialScreenSlotView>& slot) {
        return slot->Profile ? std::ranges::find(players, slot->Profile->id, &UserProfile::id)
                             : players.end();
    };
    // Who isn't among the players, or has no profile, counts as the end of the list and goes last,
    // in the order he had.
    std::ranges::stable_sort(slots, {}, placeOf);
    // For players A, B, C and windows C, free, A, free, sorting gives A, C, free, free. B finds C
    // in his place, so the last window moves in before C: A, free, C, free. The caller still has
    // to fill it with B.
    for (auto player = players.begin(); player != players.end(); ++player)
        if (const auto slot = slots.begin() + (player - players.begin()); placeOf(*slot) != player)
            std::rotate(slot, slots.end() - 1, slots.end()); // he gets one that nobody needs

    for (std::size_t place = 0; place < slots.size(); ++place)
        slots[place]->Owner().LocalPosition = places[place];
}

void SocialSlotWithButtonView::MoveToRect(const Engine::Rect& targetRect)
{
    Engine::MoveWorldTo(rect->Owner(), targetRect.Owner().WorldPosition(), 1);
}

} // namespace Vorsk::Shared
