#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class EndOfContentManager;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class LevelDataLoader;
class PlayPopupController;
class WorldEventManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class MetaNavigationController;
class OwnHouse;
class WorldEffectSequencer;

// What the play button tells of the next level: its number, how hard it is, and how many times it counts.
class NextLevelButton
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Shared::WorldInputToggler& Input;
        HomeScreenView& HomeScreen;
        WorldEffectSequencer& Effects;
        const MetaNavigationController& Navigation;
        const OwnHouse& House;
        const Shared::PlayPopupController& PlayPopup;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::LevelDataLoader& Levels;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::WorldEventManager& Events;
        const Shared::EndOfContentManager& EndOfContent;
    };

    explicit NextLevelButton(const Parties& parties)
        : _with(parties)
    {
    }

    void Start();

    void SetUpPlayButton();
    // Another level may come next.
    void FollowLevel();
    // Shows what has changed it while the player was elsewhere.
    void RefreshMultiplier() { _tasks.Start(RefreshMultiplierAsync()); }

private:
    void SetUpLook();
    Engine::Task<> FollowLevelAsync();
    void CurrencyChanged(Shared::Consumable consumable, std::int32_t amount);
    Engine::Task<> ShowGoldRushAsync();
    Engine::Task<> RefreshMultiplierAsync();

    const Parties _with;
    std::optional<Switcher::LevelData> _level; // that comes next
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _levelTask;
    Engine::TaskScope _goldRush;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
