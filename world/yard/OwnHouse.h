#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
template <class T>
class IMutableStorage;
class IUserProfileManager;
class NurtureBowlView;
class PlayPopupController;
class SaveLureManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class HomeView;
class WorldGeometryContainer;

// The house of the player's own pet. It is there as soon as the player has one.
class OwnHouse
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        WorldGeometryContainer& Geometry;
        HomeView& Yard;
        Shared::NurtureBowlView& Bowl;
        HomeSequenceHandler& Sequences;
        Shared::SaveLureManager& SaveLure;
        const Shared::PlayPopupController& PlayPopup;
        const Shared::IUserProfileManager& Profiles;
        const Shared::IMutableStorage<Shared::Online::UserProfile>& Player;
    };

    explicit OwnHouse(const Parties& parties)
        : _with(parties)
    {
    }

    void Start();

    // As far as the yard shows it.
    bool HasPet() const { return _hasPet; }
    // The house of a new pet unpacks itself.
    Engine::Task<> UnlockHome() { return _tasks.Run(UnlockHomeAsync()); }
    // Behind a curtain, whoever has lured it.
    void BringPetHome();

private:
    void ShowOwnPet();
    Engine::Task<> FollowPlayerAsync();
    Engine::Task<> UnlockHomeAsync();

    const Parties _with;
    bool _hasPet = false;
    bool _isUnpacking = false;
    Engine::Connection _playerChanged;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
