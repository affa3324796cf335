#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{
class AvatarFactory;
class IUserProfileManager;
class PetFactory;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaAmbienceHandler;
class PetPlace;
class WorldGeometryContainer;
struct HomeViewMapper;

enum class HomeScreenEnvironmentTypes : std::int32_t
{
    Default = 0,
    EndOfContent = 1
};

// The pets in the yard: the player's own in front of its house, and the visitors on their places.
class HomeView
{
public:
    // Of who stands farthest back.
    static constexpr std::int32_t DefaultSortOrder = 42;

    // A pet on its way in, and where it will stand. None of them when there is no room, and no place for the
    // player's own, which has its house.
    struct PetRunIn
    {
        Engine::Ref<Engine::Object> Pet = {};
        Engine::Ref<Engine::Object> Place = {};
    };

    HomeView(WorldGeometryContainer& worldGeometry, Shared::AvatarFactory& avatarFactory,
             Shared::IUserProfileManager& userProfileManager, Shared::PetFactory& petFactory,
             MetaAmbienceHandler& metaAmbienceHandler, Core::RandomSource& random,
             Audio::IAudioService& audio)
        : _worldGeometry(worldGeometry)
        , _avatarFactory(avatarFactory)
        , _userProfileManager(userProfileManager)
        , _petFactory(petFactory)
        , _metaAmbienceHandler(metaAmbienceHandler)
        , _random(random)
        , _audio(audio)
    {
    }

    Engine::Event<std::int64_t> OnPetClicked;
    Engine::Event<std::int64_t> OnPetLeaves; // also one that hasn't been placed yet
    Engine::Event<> OnPlayerPetClicked;

    // Shows the player's own pet. Another one takes its place.
    void Init(const Shared::Online::PlayerPet& playerPet);
    // There is no such pet any more, nor its house.
    void MoveOut();
    void UpdateOwnPet(std::int64_t colorId, std::int64_t patternId);
    // None before Init.
    Engine::Object* GetPlayerPetView() const;
    void ShowPlayerPet(bool show);

    // Makes room for the bowl at the lower edge of the screen.
    void SetNurtureMode();
    void ToggleEnvironment(HomeScreenEnvironmentTypes environmentType);

    // None when the yard is full or there is nothing to show.
    Engine::Object* SetUpCollectedPet(const Shared::Online::UserProfile& profile);
    Engine::Object* GetPetView(std::int64_t userId) const;
    const std::map<std::int64_t, Engine::Ref<Engine::Object>>& CollectedPetsByUserId() const
    {
        return _collectedPetsByUserId;
    }
    std::size_t MaxAvailablePetViews() const;
    // They are hidden, but keep their places. Nothing in the game uses this.
    void ResetAllPets();

    void SetPetPositionToNurtureStartPoint();
    PetRunIn SetUpPetRunIn(const Shared::Online::UserProfile& profile);
    // Runs straight to a place in the world, at a pace at which its feet don't slide.
    Engine::Task<> RunTo(Engine::Object& pet, float x, float seconds);
    // Out of the picture, where all come from.
    Engine::Task<> RunOff(Engine::Object& pet, float seconds);
    // Idles, each at its own pace.
    void Rest(Engine::Object& pet);
    void TriggerPetRunOut(std::int64_t userId);

    Engine::Task<> NonPlayerPetArriveAnimation(Shared::Online::UserProfile profile)
    {
        return _tasks.Run(ArriveAsync(std::move(profile)));
    }
    Engine::Task<> NonPlayerPetLeaveAnimation(std::int64_t userId, Shared::Online::PetType type,
                                              bool endOfContentLure)
    {
        return _tasks.Run(LeaveAsync(userId, type, endOfContentLure));
    }
    // The player carries off the pet.
    Engine::Task<> PetEndOfContentLureAnimation(Engine::Object& pet, std::int64_t userId)
    {
        return _tasks.Run(LureAsync(pet, userId));
    }

    static void SetPetColorAndPattern(Engine::Object& pet, std::int64_t colorId, std::int64_t patternId);

private:
    bool IsFree(const Engine::Object* place) const;
    std::optional<std::size_t> FreePlace() const;
    PetPlace& PlaceOf(const Engine::Object& pet) const;
    // Flowers grow there again, unless somebody else has come meanwhile.
    void Leave(const Engine::Object& pet) const;
    Engine::Object* Place(const Shared::Online::UserProfile& profile);
    void MoveToRunStart(Engine::Object& pet) const;
    // Its place is free from here on.
    Engine::Ref<Engine::Object> Release(std::int64_t userId);
    Engine::Task<> ArriveAsync(Shared::Online::UserProfile profile);
    Engine::Task<> LeaveAsync(std::int64_t userId, Shared::Online::PetType type, bool endOfContentLure);
    Engine::Task<> LureAsync(Engine::Ref<Engine::Object> pet, std::int64_t userId);
    Engine::Task<> RunOutAsync(Engine::Ref<Engine::Object> pet);

    WorldGeometryContainer& _worldGeometry;
    Shared::AvatarFactory& _avatarFactory;
    Shared::IUserProfileManager& _userProfileManager;
    Shared::PetFactory& _petFactory;
    MetaAmbienceHandler& _metaAmbienceHandler;
    Core::RandomSource& _random;
    Audio::IAudioService& _audio;
    const HomeViewMapper* _root = nullptr;
    Engine::Connection _playerPetClicked;
    Engine::Connection _playerPetSounds;
    std::map<std::int64_t, Engine::Ref<Engine::Object>> _collectedPetsByUserId;
    std::vector<Engine::Connection> _connections; // to pets, while they are there
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
