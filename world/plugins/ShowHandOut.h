#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <cstdint>
#include <optional>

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
class CollectionManager;
class EndOfContentManager;
class EventBarView;
class IUserProfileManager;
class WorldEventManager;
struct ShowGain;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeView;
class LuredPet;
class WorldEffectSequencer;
class YardPets;

// What a won stage of the show has brought: a point of its own, and after a pet's stage one from each pet in
// the yard. All of it is booked already.
class ShowHandOut
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Shared::CollectionManager& Collection;
        Shared::EndOfContentManager& EndOfContent;
        const Shared::WorldEventManager& Events;
        Shared::IUserProfileManager& Profiles;
        WorldEffectSequencer& Effects;
        HomeView& Yard;
        YardPets& Pets;
        LuredPet& OwnPet;
        Audio::IAudioService& Audio;
    };

    explicit ShowHandOut(const Parties& parties)
        : _with(parties)
    {
    }

    // Icon and yard as they were before the stage.
    void Prepare(Shared::EventBarView& bar);
    Engine::Task<> PlayAsync(Shared::EventBarView& bar, Engine::Completion<>& skip);
    // Icon and yard as they are now, when it came too late to be played.
    void Finish(Shared::EventBarView& bar);

private:
    const Shared::ShowGain& Gain() const;
    // Of a caught pet, if the stage has brought one.
    std::optional<std::int64_t> Newcomer() const;

    // False when the player has seen enough.
    Engine::Task<bool> ShowOwnPointAsync(Shared::EventBarView& bar, Engine::Completion<>& skip);
    Engine::Task<> MovePetsAsync();
    void MovePetsAtOnce();
    Engine::Task<> ShowPointsOfPetsAsync(Shared::EventBarView& bar);
    void FlyPointFrom(std::int64_t petOwner, Shared::EventBarView& bar);
    void ShowNumber(std::int32_t number, float height, int delay);
    // Unless all its rewards had been reached before.
    Engine::Task<> FillBarAsync(Shared::EventBarView& bar, std::int32_t from, std::int32_t to);
    bool IsBarFull() const;
    std::int32_t Total() const; // of points, with those of the stage

    const Parties _with;
    bool _isPrepared = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
