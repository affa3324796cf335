#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetColorPattern.h"
#include "people/social/SocialScreenSlotView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

class FastForward;

// A pet that cheers for the player: friends/ThankedPet.
class ThankYouPetContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> petLabel;
    Engine::Ref<PetColorPattern> dogColorPattern;
    Engine::Ref<PetColorPattern> catColorPattern;

    void HideContainer();
    // The page makes it grow from nothing.
    void ShowPet(const Online::PlayerPet& pet);
    void Cheer();
    Online::PetType ActivePetType() const { return _activePetType; }

private:
    PetColorPattern& Figure(Online::PetType type) const;

    Online::PetType _activePetType = Online::PetType::NotChosen;
};
BOOST_DESCRIBE_STRUCT(ThankYouPetContainerView, (), (petLabel, dogColorPattern, catColorPattern))

// How a thankful player stands to the player.
enum class Friendship
{
    None,
    CanBeAsked,
    Asked,
    Failed, // to ask
    Friend
};

// Its owner, who may become a friend: friends/ThankedPlayer.
class ThankYouCardSocialSlotWithButtonView : public SocialSlotWithButtonView
{
public:
    Engine::Ref<Engine::Object> requestCheckmark;
    Engine::Ref<Engine::Object> requestFailed;
    Engine::Ref<Engine::Object> alreadyFriendsText;

    void SetFriendship(Friendship friendship);
};
BOOST_DESCRIBE_STRUCT(ThankYouCardSocialSlotWithButtonView, (SocialSlotWithButtonView),
                      (requestCheckmark, requestFailed, alreadyFriendsText))

struct ThankfulPlayer
{
    Online::UserProfile Profile;
    Friendship Bond;
};

// A party for the player, by those whose pets he has fed: friends/ThankYou. First come the pets, and then
// their owners, when there is somebody to get to know.
class ThankYouCardView : public Engine::Component
{
public:
    // These play their clips "In" and "Out"; the card also brings in its "Hint".
    Engine::Ref<Engine::ClipPlayer> thankYouCardAnimation;
    Engine::Ref<Engine::ClipPlayer> petsView;
    Engine::Ref<Engine::ClipPlayer> playersView;
    std::vector<Engine::Ref<ThankYouPetContainerView>> petContainers;
    Engine::Ref<Engine::Object> petsTopRow; // from the third place on
    std::vector<Engine::Ref<ThankYouCardSocialSlotWithButtonView>> playerSlots;
    Engine::Ref<Engine::Object> playersTopRow;
    Engine::Ref<ButtonView> petsHideButton; // wherever the player touches
    Engine::Ref<ButtonView> playersHideButton;
    Engine::Ref<Engine::Object> tapToContinueText;

    Engine::Event<const Online::UserProfile&> OnRequestClicked;

    // Ends when the player has seen enough.
    Engine::Task<> StartThankYouCardSequence(Online::PetType selfPetType, std::vector<ThankfulPlayer> helped,
                                             bool showPlayers)
    {
        return Run(CelebrateAsync(selfPetType, std::move(helped), showPlayers));
    }
    void SetFriendship(std::int64_t userId, Friendship friendship);

    void Construct(Audio::IAudioService& audio, FastForward& fastForward)
    {
        _audio = &audio;
        _fastForward = &fastForward;
    }

private:
    Engine::Task<> CelebrateAsync(Online::PetType selfPetType, std::vector<ThankfulPlayer> helped,
                                  bool showPlayers);
    Engine::Task<> ShowPetsAsync(const std::vector<ThankfulPlayer>& helped);
    Engine::Task<> ShowPlayersAsync(Online::PetType selfPetType, const std::vector<ThankfulPlayer>& helped);
    // Until the player goes on.
    Engine::Task<> LingerAsync(Engine::ClipPlayer& page, ButtonView& tap);
    static Engine::Task<> HideAsync(Engine::ClipPlayer& page);

    Audio::IAudioService* _audio = nullptr;
    FastForward* _fastForward = nullptr;
    std::vector<Engine::Connection> _requests;
};
BOOST_DESCRIBE_STRUCT(ThankYouCardView, (),
                      (thankYouCardAnimation, petsView, playersView, petContainers, petsTopRow, playerSlots,
                       playersTopRow, petsHideButton, playersHideButton, tapToContinueText))

} // namespace Vorsk::Shared
