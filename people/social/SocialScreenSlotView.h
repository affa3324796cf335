#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "people/cards/AvatarContainerView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/SpriteSwapper.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

class AvatarFactory;
class LocalizationUtil;

// A window of the friends' house: friends/Slot. Somebody looks out, or has been asked to move in, or it is
// free. Other screens have slots with fewer parts.
class SocialScreenSlotView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> slotRectTransform;
    Engine::Ref<Engine::ClipPlayer> anim;
    Engine::Asset<Engine::Clip> animEmptyToContact;
    Engine::Ref<Engine::Rect> contactItemRect;
    Engine::Ref<Engine::Object> contactItemWrapper; // the face, in whose place a sent gift stands
    Engine::Ref<SpriteSwapper> bgImage;
    Engine::Ref<SpriteSwapper> bgImageInactive;
    Engine::Ref<Engine::Object> light; // who is online has switched it on
    Engine::Ref<Engine::Text> levelLabel;
    Engine::Ref<Engine::Rect> levelLabelRect;
    Engine::Ref<Engine::Text> playerName;
    Engine::Ref<ButtonView> contactButton;
    Engine::Ref<Engine::Object> avatarContainer;
    Engine::Ref<Engine::Image> flagImage;
    Engine::Ref<SpriteSwapper> flagFrame;
    Engine::Ref<SpriteSwapper> teamImage;
    Engine::Ref<SpriteSwapper> onlineImage;
    Engine::Ref<Engine::Object> burnFx;
    Engine::Ref<Engine::Object> giftSpeechBubble;
    Engine::Ref<Engine::Object> giftSentState;
    Engine::Ref<Engine::Object> giftBox;
    Engine::Ref<ButtonView> giftButton;
    Engine::Ref<CountdownText> cooldownText;
    Engine::Ref<ButtonView> extraLifeIcon;
    Engine::Ref<ButtonView> extraLifeIconDisabled; // smaller
    Engine::Ref<Engine::ClipPlayer> fullLivesAnimation;
    Engine::Ref<Engine::Rect> emptySlotRect;
    Engine::Ref<Engine::Object> invitation; // on the free window that is offered first
    Engine::Ref<ButtonView> availableButton;
    Engine::Ref<Engine::Rect> pendingSlotRect;
    Engine::Ref<ButtonView> pendingRemoveButton;
    Engine::Ref<AvatarContainerView> pendingAvatarContainer;

    // Whom it shows. A free window may remember who is about to move in.
    std::optional<Online::UserProfile> Profile;

    bool HasActiveFriend() const { return contactItemRect->Owner().IsActiveSelf(); }
    Engine::Rect& Rect() const { return *slotRectTransform; }
    AvatarView* GetAvatarView() const { return _avatar.Get(); }

    // One of three looks.
    void ToggleEmptySlot();
    void ToggleUnlocked();
    Engine::Task<> UnlockAnimated() { return Run(UnlockAsync()); }
    void TogglePending(const Online::UserProfile& profile);

    // Fills the contact look. Nothing is left of the player before, and who has no face, pet or country has a
    // look too.
    void SetContact(Online::PetType selfPetType, const Online::UserProfile& profile, std::int64_t level);
    void SetLevelLabel(std::int64_t level);
    void SetTeam(Online::PetType selfPetType, Online::PetType otherPetType);
    void SetOnline(bool isOnline);
    // Nothing happens to who has no face.
    void Express(AvatarViewAnimation anim, bool loop);

    void HideAllGiftStates();
    void ToggleExtraLife(bool state, bool smallIcon);
    void ToggleGiftReceived(bool state);
    // Counts down to the next gift, or says that this one is on its way when nothing remains.
    void ToggleSentState(bool state, Engine::DateTime::Duration remaining);
    void ToggleBurn();
    // For who hasn't played for long.
    void SetInactiveAppearance();

    void Construct(AvatarFactory& avatars, Engine::Assets& assets, const LocalizationUtil& texts,
                   const Core::IDateTimeProvider& dates)
    {
        _avatars = &avatars;
        _assets = &assets;
        _texts = &texts;
        _dates = &dates;
    }
    void OnCreate() override;

private:
    void ToggleWithoutFriend(bool isPending);
    Engine::Task<> UnlockAsync();
    void SetAvatar(const Online::UserProfile& profile);

    AvatarFactory* _avatars = nullptr;
    Engine::Assets* _assets = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const Core::IDateTimeProvider* _dates = nullptr;
    Engine::Ref<AvatarView> _avatar;
    std::int64_t _faceOf = 0;
    std::optional<Online::PlayerAvatar> _face;
    int _looks = 0; // so far; the latest has the last word
    Engine::Connection _cooledDown;
};
BOOST_DESCRIBE_STRUCT(SocialScreenSlotView, (),
                      (slotRectTransform, anim, animEmptyToContact, contactItemRect, contactItemWrapper,
                       bgImage, bgImageInactive, light, levelLabel, levelLabelRect, playerName, contactButton,
                       avatarContainer, flagImage, flagFrame, teamImage, onlineImage, burnFx,
                       giftSpeechBubble, giftSentState, giftBox, giftButton, cooldownText, extraLifeIcon,
                       extraLifeIconDisabled, fullLivesAnimation, emptySlotRect, invitation, availableButton,
                       pendingSlotRect, pendingRemoveButton, pendingAvatarContainer))

// Brings windows into the order of these players; there are enough. Who has one keeps it, so that a finger or
// a gift that is on its way to him doesn't reach another.
void Arrange(std::vector<Engine::Ref<SocialScreenSlotView>>& slots,
             const std::vector<Online::UserProfile>& players);

// A window with a button below it, which moves as a whole: friends/LuredBy and friends/Helped.
class SocialSlotWithButtonView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> rect;
    Engine::Ref<SocialScreenSlotView> slotView;
    Engine::Ref<ButtonView> button;

    bool IsEmpty() const { return !slotView->Profile; }
    void MoveToRect(const Engine::Rect& targetRect);
};
BOOST_DESCRIBE_STRUCT(SocialSlotWithButtonView, (), (rect, slotView, button))

} // namespace Vorsk::Shared
