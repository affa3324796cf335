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
#include <set>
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
class GroltToasterView;
class IUserProfileManager;
class NurtureBowlView;
class PetView;
class WorldEventManager;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class HomeView;
class InspectPetView;
class MetaNavigationController;
class WorldUIController;

// What happens to the pets in the yard: others visit the player's own, all cheer, and each that is touched
// says whose it is. Who is where is booked already.
class YardPets
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Engine::Camera& Camera;
        HomeView& Yard;
        HomeSequenceHandler& Sequences;
        const WorldUIController& Views;
        InspectPetView& Tag;
        Shared::GroltToasterView& Grolter;
        Shared::NurtureBowlView& Bowl;
        const MetaNavigationController& Navigation;
        Audio::IAudioService& Audio;
        Core::VorskHaptics& Haptics;
        Shared::IUserProfileManager& Profiles;
        const Shared::Online::IConnectionHandler& Connection;
        const Shared::WorldEventManager& Events;
    };

    explicit YardPets(const Parties& parties)
        : _with(parties)
    {
    }

    // The player wants to see somebody's card.
    Engine::Event<const Shared::Online::UserProfile&> OnProfileClicked;

    void Start();
    // The one that eats, with the rest of the interface.
    void ToggleUI(bool toggle);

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
    bool IsHome() const;
    Engine::Object* Find(std::int64_t userId) const;
    Shared::Online::PetType OwnPetType() const;
    Engine::Task<> SetUpWithConnectionAsync(std::int64_t userId);
    void HandlePlayerPetClicked();
    void HandleNurturePetClicked(std::int64_t userId, Shared::PetView& pet);
    Engine::Task<> CheerAsync(Engine::Ref<Engine::Object> pet, std::function<void()> midway);
    Engine::Task<> CheerAllAsync(std::int64_t ignorePetId);

    const Parties _with;
    bool _hidesBowl = false;          // with the rest of the interface
    std::set<std::int64_t> _expected; // guests until it is known how they look
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
