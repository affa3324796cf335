#pragma once

#include "economy/WorldToGameContext.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "game/ReplaySystem.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class IKeyValueStore;
class VorskHaptics;
struct ApplicationStart;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{
class CoinCounterView;
class GoalIconFactory;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LevelDataLoader;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class BoosterUnlockedView;
class CoinRewardCalculator;
class GamePluginManager;
class GameScreenView;
class GameThemeManager;
class GoalsAndMoves;
class InGameBoosters;
class InGamePlayerAnimation;
class LevelLoss;
class LevelTracking;
class LevelWin;
class OutOfMovesController;
class SwitcherGameController;
class SwitcherGridView;
class TutorialSteps;
class WinScreenView;
struct ILevelTesting;
struct SessionState;

// One level, from the moment in which it is chosen to the one in which the player may play. What comes then
// is up to those that follow the level: TutorialSteps, InGameBoosters, LevelWin and LevelLoss.
class GameSessionController
{
public:
    struct Parties
    {
        SessionState& Session;
        Engine::Stage& Stage;
        SwitcherGameController& Board;
        SwitcherGridView& GridView;
        GoalsAndMoves& Goals;
        GameScreenView& Hud;
        BoosterUnlockedView& BoosterUnlocked;
        InGamePlayerAnimation& Avatar;
        GameThemeManager& Themes;
        GamePluginManager& Plugins;
        TutorialSteps& Tutorial;
        InGameBoosters& Boosters;
        LevelWin& Win;
        LevelLoss& Loss;
        OutOfMovesController& OutOfMoves;
        WinScreenView& WinScreen;
        LevelTracking& Tracking;
        ILevelTesting& Testing;
        CoinRewardCalculator& Rewards;
        Shared::WorldToGameContext& Context;
        Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::LevelDataLoader& Levels;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::IUserProfileManager& Profiles;
        Shared::CoinCounterView& CoinCounter;
        Shared::GoalIconFactory& GoalIcons;
        const Core::IKeyValueStore& Preferences;
        Core::VorskHaptics& Haptics;
        Audio::IAudioService& Audio;
        const Core::ApplicationStart& Start;
    };

    explicit GameSessionController(const Parties& parties);

    ~GameSessionController();

    // Builds the player's next level.
    Engine::Task<> StartAsync();
    // Opens it. Ends when the player may play.
    Engine::Task<> PostStart();

    // --- For developers

    // Another level in the same scene.
    Engine::Task<> RestartLevel(int level);
    Engine::Task<> RestartLevelFromJson(std::string level);
    // Shows a recorded game. Stopped, the player goes on from there. Nothing of it counts.
    Engine::Task<> PlayReplay(ReplayLevelData data);
    void StopReplay();

private:
    Switcher::LevelData LoadLevel(int level) const;
    Engine::Task<> SetupTheme(const Switcher::LevelConfigData& level, bool isReplay);
    void SetupHud();
    void FollowLevel();
    void OnMoveCountChanged(int moves, bool isIncrement);
    Engine::Task<> UnlockFeaturesAsync();
    Engine::Task<> PlayStartSoundAsync();
    Engine::Task<> IntroducePetAsync();
    Engine::Task<> RestartAsync(Switcher::LevelData level);

    const Parties _with;

    std::optional<Shared::WorldToGameContext> _ownContext; // which a replay has changed
    std::vector<Engine::Connection> _connections;
    std::vector<Engine::Connection> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
