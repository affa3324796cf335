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
class AvatarEditorController;
class IUserProfileManager;
class PetCreatorController;
class SaveLureManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenController;
class HomeScreenView;
class MetaNavigationController;
class MetaTopAreaController;
class NavBarView;
class WorldEffectSequencer;
class WorldGeometryContainer;

// A new player makes a pet, which moves into its house, and later a face and a name. What the server
// remembers of somebody who is back wins over both.
class NewPlayerFlow
{
public:
    struct Parties
    {
        Engine::Scope& Services;
        Engine::Stage& Stage;
        const Engine::Camera& Camera;
        WorldGeometryContainer& Yard;
        HomeScreenController& Home;
        HomeScreenView& PlayArea;
        MetaTopAreaController& TopArea;
        MetaNavigationController& Navigation;
        NavBarView& NavBar;
        WorldEffectSequencer& Effects;
        Shared::WorldInputToggler& Input;
        Shared::ArrowPointerSystem& Arrow;
        Shared::AvatarEditorController& AvatarEditor;
        Shared::IUserProfileManager& Profiles;
        Shared::IMutableStorage<Shared::Online::UserProfile>& Player;
        Shared::SaveLureManager& SaveLure;
        Engine::TaskScope& App; // for what goes on when the player leaves home
    };

    explicit NewPlayerFlow(const Parties& parties)
        : _with(parties)
    {
    }

    // Ends when the player sets out for the next level.
    Engine::Task<> ShowPetCreatorAsync();
    Engine::Task<> ShowAvatarEditorAsync();

private:
    Engine::Task<> MakePetAsync();
    Engine::Task<> OfferPetsAsync(Shared::PetCreatorController& creator, Engine::Completion<>& isOver);
    Engine::Task<> ChoosePetAsync(Shared::PetCreatorController& creator);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
