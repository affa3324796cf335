#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "online/PlayerRecords.h"

#include <cstdint>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class EventPopups;
class IUserProfileManager;
class NurtureBowlView;
class TutorialFunnelManager;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeView;
class WorldEffectSequencer;
class YardPets;

// How guests are fed in the yard. Who eats how much is decided elsewhere.
class NurtureVisuals
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        HomeView& Yard;
        YardPets& Pets;
        Shared::NurtureBowlView& Bowl;
        WorldEffectSequencer& Effects;
        Shared::EventPopups& EventPopups;
        Shared::TutorialFunnelManager& Funnel;
        Shared::IUserProfileManager& Profiles;
        const Shared::Online::IConnectionHandler& Connection;
    };

    explicit NurtureVisuals(const Parties& parties);

    // Makes room for the bowl below the play button.
    void SetNurtureMode();
    // Who isn't known yet comes as soon as the server has told who he is.
    void SetNurtureBowlPet(std::int64_t userId, int previousFoodAmount, int foodAmount);
    Engine::Task<> RunBowlIntro(Shared::Online::PetType petType);
    // Ends when the change has been seen, or the player skips it.
    Engine::Task<> PlayNurture(Engine::Completion<>* skip = nullptr);
    // Waits until the guest has eaten up and runs off.
    Engine::Task<> StopNurture() { return _tasks.Run(StopAsync()); }
    // It comes back to its place among the others, or in front of its house.
    Engine::Task<> NurtureTriggerPetRunIn(std::int64_t finishedPetUserId)
    {
        return _tasks.Run(RunInAsync(finishedPetUserId));
    }
    void HideNurtureBowl();
    void SetHomePetToNurtureStartPoint();
    // On the interface.
    Engine::Vec3f GuestPosition() const;
    // From the guest at the bowl to the lives.
    Engine::Task<> GatheredHeartAnimation();

    // Both end when the player goes on.
    Engine::Task<> TriggerNurtureTutorial() { return _tasks.Run(TeachAsync()); }
    Engine::Task<> TriggerNurtureFirstFeedingPopup() { return _tasks.Run(ExplainFirstFeedingAsync()); }

private:
    Engine::Task<> StopAsync();
    Engine::Task<> RunInAsync(std::int64_t finishedPetUserId);
    Engine::Task<> TeachAsync();
    Engine::Task<> ExplainFirstFeedingAsync();

    const Parties _with;
    Engine::Connection _playerChanged;
    Engine::Connection _connected;
    Engine::Connection _ownerKnown; // of who eats
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
