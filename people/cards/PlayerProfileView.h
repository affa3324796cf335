/*
 * Declares the card of a player as a set of scene parts, the services that fill them and the
 * setters between the two. The public fields are listed for Boost.Describe at the end, while the
 * services come through Inject and the popup through OnCreate. Both have to be done before the
 * card is filled and shown. The usual path is then SetProfile, UpdateStats and Offer, with Show to
 * open the card.
 */
#pragma once

#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "online/PlayerRecords.h"
#include "online/ProgressRecords.h"
#include "people/avatars/AvatarView.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

class AvatarFactory;
class IUserProfileManager;
class LocalizationUtil;
class PetFactory;
class Popup;
struct UISpriteLookup;

// A player's card: friends/Profile. Its colours say whether he is of the own team. What its buttons do is up
// to who opens it.
class PlayerProfileView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> level;
    Engine::Ref<Engine::Text> playerName;
    Engine::Ref<Engine::Text> dateText;    // since when he plays
    Engine::Ref<Engine::Object> dateTitle; // before it
    Engine::Ref<Engine::Image> flag;
    Engine::Ref<Engine::Image> profilePic; // of who has no face
    // Its material tells the team: entry 0 of avatarMats for the own one, 1 for the other.
    Engine::Ref<GradientImage> profileBg;
    // Parent of the avatar view, shown exactly when profilePic is hidden.
    Engine::Ref<Engine::Rect> avatarPlaceHolder;
    Engine::Ref<Engine::Text> firstTry;
    Engine::Ref<Engine::Text> petsSaved;
    Engine::Ref<Engine::Text> petsLured;
    Engine::Ref<Engine::Text> petName;
    Engine::Ref<Engine::Text> amountOfPetSaved;
    Engine::Ref<Engine::Text> amountOfPetLured;
    Engine::Ref<Engine::Text> top1Text;
    Engine::Ref<Engine::Text> top2Text;
    Engine::Ref<Engine::Text> top3Text;
    // The bare number that eocTopLipQualifiedText puts into a sentence.
    Engine::Ref<Engine::Text> eocQualifiedText;
    Engine::Ref<Engine::Text> eocMedalsText;
    Engine::Ref<Engine::Text> eocTopLipQualifiedText;
    // Hidden while the count of EoCQualified is 0.
    Engine::Ref<Engine::Object> eocStatsHolder;
    Engine::Ref<Engine::Object> eocTopContainer;    // for who has been among the first three
    Engine::Ref<Engine::Object> eocNotTopContainer; // for all others who took part
    // The bait for the team opposite the shown player's.
    Engine::Ref<Engine::Image> iconLured;
    // The bait for the shown player's own team.
    Engine::Ref<Engine::Image> iconPetLured;
    // Chosen by both teams, the shown player's and the own one.
    Engine::Ref<Engine::Image> petAvatarIcon;
    Engine::Ref<ButtonView> closeButton;
    Engine::Color selfColor;
    Engine::Color enemyColor;
    // Neither this nor petEditButton is touched by Offer or SetProfile; their visibility and
    // listeners are set from outside.
    Engine::Ref<ButtonView> avatarEditButton;
    Engine::Ref<ButtonView> petEditButton;
    // Parent of the pet, which is stretched to fill it.
    Engine::Ref<Engine::Rect> petContainer;
    std::vector<Engine::Ref<Engine::Object>> petParts; // go with the pet
    Engine::Ref<Engine::Object> noPet;                 // in its place
    // Texts that take selfColor or enemyColor. Each entry is used without a check, so none may be
    // empty.
    std::vector<Engine::Ref<Engine::Text>> textColorSwaps;
    // Images that _swaps sets up for the own or the other team; none may be empty here either.
    std::vector<Engine::Ref<VorskImage>> swapImages;
    Engine::Ref<Engine::Object> buttons; // the row of those that follow
    Engine::Ref<ButtonView> addButton;
    // Its key switches between Profile_Add and Profile_Sent.
    Engine::Ref<Engine::LocalizedText> addLabel;
    Engine::Ref<ButtonView> removeButton;
    Engine::Ref<ButtonView> revengeButton;

    void Show();
    void Hide();

    // All that a profile says. Nothing is left of the player before.
    void SetProfile(const Online::UserProfile& profile);
    // Separate from SetProfile, so after a change of player the old figures stay until this is
    // called.
    void UpdateStats(const Online::UserStats& stats);
    // Shows just the buttons asked for and makes all three usable again.
    void Offer(bool add, bool remove, bool revenge);
    // Who is to be pranked knows it.
    void SetRevengeState(bool revengeTarget);
    void ToggleFriendRequestSent(bool state);

    // Keeps only addresses, so everything passed in has to outlive the view.
    void Inject(const IUserProfileManager& profiles, const UISpriteLookup& sprites, const UISwapLookup& swaps,
                const LocalizationUtil& texts, const PetFactory& pets, AvatarFactory& avatars,
                Engine::Assets& assets, Audio::IAudioService& audio)
    {
        _profiles = &profiles;
        _sprites = &sprites;
        _swaps = &swaps;
        _texts = &texts;
        _pets = &pets;
        _avatars = &avatars;
        _assets = &assets;
        _audio = &audio;
    }
    void OnCreate() override;

private:
    // Takes both teams, as the colours depend on whether they differ and the baits on the first
    // alone.
    void SetTeam(Online::PetType type, Online::PetType own);
    void SetPet(const Online::UserProfile& profile);
    void SetAvatar(const Online::UserProfile& profile);

    const IUserProfileManager* _profiles = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    const UISwapLookup* _swaps = nullptr;
    const LocalizationUtil* _texts = nullptr;
    const PetFactory* _pets = nullptr;
    AvatarFactory* _avatars = nullptr;
    Engine::Assets* _assets = nullptr;
    Audio::IAudioService* _audio = nullptr;
    Engine::Ref<Popup> _popup;
    // Empty until the first profile with a face, then reused and updated.
    Engine::Ref<AvatarView> _avatar;
    // Destroyed and made anew with each profile that has a pet.
    Engine::Ref<Engine::Object> _pet;
    Engine::Connection _closed;
};
// A new part has to be added here too, since Boost.Describe knows only the members listed.
BOOST_DESCRIBE_STRUCT(PlayerProfileView, (),
                      (level, playerName, dateText, dateTitle, flag, profilePic, profileBg, avatarPlaceHolder,
                       firstTry, petsSaved, petsLured, petName, amountOfPetSaved, amountOfPetLured, top1Text,
                       top2Text, top3Text, eocQualifiedText, eocMedalsText, eocTopLipQualifiedText,
                       eocStatsHolder, eocTopContainer, eocNotTopContainer, iconLured, iconPetLured,
                       petAvatarIcon, closeButton, selfColor, enemyColor, avatarEditButton, petEditButton,
                       petContainer, petParts, noPet, textColorSwaps, swapImages, buttons, addButton,
                       addLabel, removeButton, revengeButton))

} // namespace Vorsk::Shared
