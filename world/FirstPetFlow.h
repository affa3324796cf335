#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Completion.h"
#include "engine/base/Container.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

namespace Engine
{
class Camera;
class Stage;
} // namespace Engine

namespace Vorsk::Shared
{
class ArrowPointerSystem;
class IUserProfileManager;
class PetCreatorController;
class PlayButtonView;
class SaveLureManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenController;
class MetaNavigationController;
class NextLevelButton;
class OwnHouse;
class WorldGeometryContainer;

// A new player makes a pet, which moves into its house. One that the server remembers of somebody who is back
// wins over it.
class FirstPetFlow
{
public:
    struct Parties
    {
        Engine::Scope& Services;
        Engine::Stage& Stage;
        const Engine::Camera& Camera;
        WorldGeometryContainer& Geometry;
        HomeScreenController& Home;
        OwnHouse& House;
        NextLevelButton& NextLevel;
        Shared::PlayButtonView& PlayButton;
        MetaNavigationController& Navigation;
        Shared::WorldInputToggler& Input;
        Shared::ArrowPointerSystem& Arrow;
        Shared::IUserProfileManager& Profiles;
        Shared::IMutableStorage<Shared::Online::UserProfile>& Player;
        Shared::SaveLureManager& SaveLure;
        Engine::TaskScope& App; // for what goes on when the player leaves home
    };

    explicit FirstPetFlow(const Parties& parties)
        : _with(parties)
    {
    }

    // Ends when the player sets out for the next level.
    Engine::Task<> ShowPetCreatorAsync();

private:
    Engine::Task<> MakePetAsync();
    Engine::Task<> OfferPetsAsync(Shared::PetCreatorController& creator, Engine::Completion<>& isOver);
    Engine::Task<> ChoosePetAsync(Shared::PetCreatorController& creator);

    const Parties _with;
};

} // namespace Vorsk::World
