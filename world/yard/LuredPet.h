#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <utility>

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class EndOfContentManager;
class FastForward;
class GroltToasterView;
class IFeatureUnlockManager;
class IUserProfileManager;
class PetWhereabouts;
class SaveLureManager;
class WorldEventManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class HomeView;
class RescueLesson;

// The player's own pet is lured away and comes back, and a sign in the yard tells who has it. Where it is, is
// booked already.
class LuredPet
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        HomeView& Yard;
        HomeSequenceHandler& Sequences;
        Shared::GroltToasterView& Grolter;
        RescueLesson& Lesson;
        Shared::WorldInputToggler& Input;
        Shared::FastForward& FastForward;
        Audio::IAudioService& Audio;
        Shared::SaveLureManager& SaveLure;
        const Shared::EndOfContentManager& EndOfContent;
        const Shared::WorldEventManager& Events;
        const Shared::PetWhereabouts& Whereabouts;
        const Shared::IFeatureUnlockManager& Features;
        Shared::IUserProfileManager& Profiles;
    };

    explicit LuredPet(const Parties& parties)
        : _with(parties)
    {
    }

    Engine::Event<> OnPlayerPetLured;

    void Start();
    // With the rest of the interface.
    void ToggleUI(bool toggle);
    // Who has the player's pet.
    void ShowGrolter(std::int64_t userId, bool animate);
    void HideGrolter();

    Engine::Task<> HandlePlayerPetLured(Shared::Online::UserProfile by)
    {
        return _tasks.Run(LureAsync(std::move(by)));
    }
    Engine::Task<> PlayerPetSavedAnimation() { return _tasks.Run(ComeHomeAsync()); }
    void PlayerPetSavedInstant() { _tasks.Start(ComeHomeAsync()); }
    // The player leaves home, wherever that is.
    void Leave() { _tasks.End(); }

private:
    bool IsInShow() const;
    Shared::Online::PetType TypeOfPet() const;
    Engine::Task<> LureAsync(Shared::Online::UserProfile by);
    Engine::Task<> ShowGrolterAsync(std::int64_t userId, bool animate);
    Engine::Task<> ComeHomeAsync();

    const Parties _with;
    Engine::Connection _caught;
    Engine::TaskScope _grolter; // until he is known
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
