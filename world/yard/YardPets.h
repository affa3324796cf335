#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace Engine
{
class Camera;
class Object;
class Stage;
} // namespace Engine

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class EndOfContentManager;
class GroltToasterView;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class NurtureBowlView;
class PetView;
class PlayButtonView;
class SaveLureManager;
class TutorialFunnelManager;
class WorldEventManager;
class WorldInputToggler;

namespace Online
{
class IInboxManager;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class HomeView;
class InspectPetView;
class MetaNavigationController;
class MetaTextTutorialPop;
class MetaTopAreaController;
class WorldUIController;

// What happens to the pets in the yard: the player's own is lured away and comes back, others visit, all
// cheer, and each that is touched says whose it is. Who is where is booked already.
class YardPets
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Engine::Camera& Camera;
        HomeView& Yard;
        HomeSequenceHandler& Scenes;
        const WorldUIController& Screens;
        InspectPetView& Tag;
        Shared::GroltToasterView& Grolter;
        Shared::NurtureBowlView& Bowl;
        MetaTopAreaController& TopArea;
        const MetaNavigationController& Navigation;
        MetaTextTutorialPop& Tutorial;
        Shared::AboveDimmer& Dimmer;
        Shared::PlayButtonView& PlayButton;
        Shared::WorldInputToggler& Input;
        Audio::IAudioService& Audio;
        Core::VorskHaptics& Haptics;
        Shared::TutorialFunnelManager& Funnel;
        Shared::IUserProfileManager& Profiles;
        Shared::SaveLureManager& SaveLure;
        Shared::Online::IInboxManager& Inbox;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::WorldEventManager& Events;
        const Shared::EndOfContentManager& EndOfContent;
    };

    explicit YardPets(const Parties& parties)
        : _with(parties)
    {
    }

    // The player wants to see somebody's card.
    Engine::Event<const Shared::Online::UserProfile&> OnProfileClicked;
    Engine::Event<> OnPlayerPetLured;

    void Start();
    // With the rest of the interface.
    void ToggleUI(bool toggle);
    // Who has the player's pet.
    void ShowGrolter(std::int64_t userId, bool animate) { _tasks.Start(ShowGrolterAsync(userId, animate)); }
    void HideGrolter();

    Engine::Task<> HandlePlayerPetLured(Shared::Online::UserProfile by)
    {
        return _tasks.Run(LureAsync(std::move(by)));
    }
    // Somebody may have lured the pet while the player was away. In one early level somebody always does.
    Engine::Task<> UpdateSaveLureState() { return _tasks.Run(UpdateSaveLureAsync()); }
    Engine::Task<> PlayerPetSavedAnimation() { return _tasks.Run(ComeHomeAsync()); }
    void PlayerPetSavedInstant() { _tasks.Start(ComeHomeAsync()); }

    // Once the player is known.
    void SetupViewForCollectedPet(std::int64_t userId);
    Engine::Task<> NonPlayerPetArrivedAnimation(Shared::Online::UserProfile owner);
    // Its owner carries it off.
    Engine::Task<> NonPlayerPetLeave(std::int64_t userId);
    // After the pet of somebody who had lured the player's own.
    Engine::Task<> ShowRevenge(std::int64_t userId);
    // The cushions of the visitors.
    Engine::Task<> ShowPetPlatforms(bool animate);

    // Calls back in the middle of the cheer.
    void PlayPetHappyAnimation(std::int64_t userId, std::function<void(std::int64_t)> callback);
    // All but one, one after the other.
    void TriggerPetHappyAnimationAll(std::int64_t ignorePetId) { _tasks.Start(CheerAllAsync(ignorePetId)); }

    void HandlePetClicked(std::int64_t userId);
    // On the interface. Nothing when the pet isn't in the yard.
    std::optional<Engine::Vec3f> TryGetViewPositionFromId(std::int64_t userId) const;

    Engine::Vec3f PlaceOnInterface(const Engine::Object& pet) const;

private:
    bool IsInShow() const;
    bool IsHome() const;
    Engine::Object* Find(std::int64_t userId) const;
    Shared::Online::PetType OwnPetType() const;
    void HandlePlayerPetClicked();
    void HandleNurturePetClicked(std::int64_t userId, Shared::PetView& pet);
    Engine::Task<> LureAsync(Shared::Online::UserProfile by);
    void TeachRescue();
    Engine::Task<> ShowGrolterAsync(std::int64_t userId, bool animate);
    Engine::Task<> UpdateSaveLureAsync();
    Engine::Task<> ComeHomeAsync();
    Engine::Task<> CheerAsync(Engine::Ref<Engine::Object> pet, std::function<void()> midway);
    Engine::Task<> CheerAllAsync(std::int64_t ignorePetId);

    const Parties _with;
    bool _hidesBowl = false; // with the rest of the interface
    std::vector<Engine::Connection> _connections;
    Engine::Connection _setsOut; // to get the pet back
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
