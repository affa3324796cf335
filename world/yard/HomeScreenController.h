#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <memory>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AvatarContainerView;
class IFeatureUnlockManager;
class ILevelProgressionManager;
template <class T>
class IMutableStorage;
class IUserProfileManager;
class WorldEventManager;

namespace Online
{
struct UserProfile;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EndOfContentBarView;
class ForeshadowBarView;
class ForeshadowManager;
class HomeScreenView;
class HomeSequenceHandler;
class HomeSettingsButtonView;
class HomeView;
class IEventIcons;
class LuredPet;
class MetaTopAreaController;
class NavBarView;
class NextLevelButton;
class OwnHouse;
class YardPets;

// Which parts of the interface are there around the yard, and how all of it looks: as home, or as the ground
// of the show after the last level.
class HomeScreenController
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        HomeView& Yard;
        YardPets& Pets;
        LuredPet& OwnPet;
        OwnHouse& House;
        NextLevelButton& NextLevel;
        HomeSequenceHandler& Sequences;
        HomeScreenView& HomeScreen;
        MetaTopAreaController& TopArea;
        NavBarView& NavBar;
        Shared::AvatarContainerView& Avatar;
        HomeSettingsButtonView& Settings;
        ForeshadowBarView& ForeshadowBar;
        EndOfContentBarView& EndOfContentBar;
        IEventIcons& EventIcons;
        const ForeshadowManager& Foreshadow;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::WorldEventManager& Events;
        const Shared::IUserProfileManager& Profiles;
        const Shared::IMutableStorage<Shared::Online::UserProfile>& Player;
    };

    explicit HomeScreenController(const Parties& parties)
        : _with(parties)
    {
    }

    void Start();

    // The steps of the show advance when the player comes from a won level.
    void ToggleHomeUI(bool toggle, bool animate, bool contextCompletedLevel);
    // Waits until the last change has been seen.
    Engine::Task<> UIAnimatingTask() const;
    void TriggerForeshadowBarGlow(bool trigger);

    // Into the show after the last level, and back.
    Engine::Task<> PlayEndOfContentTransition();
    Engine::Task<> PlayFromEocToHomeTransition();

private:
    bool IsInShow() const;
    void ShowFaceOf(const Shared::Online::UserProfile& player);
    bool HasForeshadowBar() const;
    void FollowLevel();
    void FollowUI(Engine::Task<> change);
    void ToggleNormalUI();
    void ToggleEndOfContentVisuals();

    const Parties _with;
    bool _hasUI = false;
    std::shared_ptr<Engine::Completion<>> _uiChange;
    Engine::Connection _petLured;
    Engine::Connection _playerKnown;
    Engine::Connection _progressed;
    Engine::Connection _released;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
