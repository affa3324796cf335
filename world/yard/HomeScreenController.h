#pragma once

#include "economy/Consumables.h"
#include "economy/Rewards.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
template <class T>
class IMutableStorage;
class AvatarContainerView;
class EndOfContentManager;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LevelDataLoader;
class PlayPopupController;
class SaveLureManager;
class WorldEventManager;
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
class MetaNavigationController;
class MetaTopAreaController;
class NavBarView;
class WorldEffectSequencer;
class WorldGeometryContainer;
class WorldUIController;
class YardPets;

// The home screen as a whole: whose house stands in the yard, what the play button says, and which parts of
// the interface are there.
class HomeScreenController
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        WorldGeometryContainer& Geometry;
        HomeView& Yard;
        YardPets& Pets;
        HomeSequenceHandler& Scenes;
        HomeScreenView& Home;
        MetaTopAreaController& TopArea;
        NavBarView& NavBar;
        Shared::AvatarContainerView& Avatar;
        HomeSettingsButtonView& Settings;
        ForeshadowBarView& ForeshadowBar;
        EndOfContentBarView& EndOfContentBar;
        IEventIcons& EventIcons;
        const WorldUIController& Views;
        const MetaNavigationController& Navigation;
        WorldEffectSequencer& Effects;
        const ForeshadowManager& Foreshadow;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::LevelDataLoader& Levels;
        const Shared::PlayPopupController& PlayPopup;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::WorldEventManager& Events;
        const Shared::EndOfContentManager& EndOfContent;
        Shared::SaveLureManager& SaveLure;
        const Shared::IUserProfileManager& Profiles;
        const Shared::IMutableStorage<Shared::Online::UserProfile>& Player;
    };

    explicit HomeScreenController(const Parties& parties)
        : _with(parties)
    {
    }

    void Start();

    void SetUpPlayButton();
    // The steps of the show advance when the player comes from a won level.
    void ToggleHomeUI(bool toggle, bool animate, bool contextCompletedLevel);
    // Waits until the last change has been seen.
    Engine::Task<> UIAnimatingTask() const;
    void ToggleNormalUI();
    void ToggleEndOfContentVisuals();
    // Into the show after the last level, and back.
    Engine::Task<> PlayEndOfContentTransition();
    Engine::Task<> PlayFromEocToHomeTransition();
    // The house of a new pet unpacks itself.
    Engine::Task<> UnlockHome() { return _tasks.Run(UnlockHomeAsync()); }

    // All that a level has brought, at once.
    Engine::Task<>
    QuickGameWonSequence(std::vector<Shared::Reward> rewards,
                         Engine::OrderedMap<Shared::Online::EventId, std::int32_t> collectables,
                         std::vector<Shared::ConsumableAmount> currencies);
    void TriggerForeshadowBarGlow(bool trigger);
    void ShowEventIconOnFeatureUnlock(Shared::FeatureId id);

private:
    bool IsInShow() const;
    bool IsRunning(Shared::Online::EventId event) const;
    void ShowOwnPet();
    Engine::Task<> FollowPlayerAsync();
    Engine::Task<> UnlockHomeAsync();
    // Reads the next level for the look of its button.
    void FollowLevel();
    Engine::Task<> FollowLevelAsync();
    void CurrencyChanged(Shared::Consumable consumable, std::int32_t amount);
    Engine::Task<> RefreshMultiplierAsync();
    void FollowUI(Engine::Task<> change);
    void BringPetHome();

    const Parties _with;
    bool _hasPet = false;
    bool _isUnpacking = false;
    std::optional<Switcher::LevelData> _level; // that comes next
    std::shared_ptr<Engine::Completion<>> _uiChange;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _levelTask;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
