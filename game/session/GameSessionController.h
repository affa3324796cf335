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
struct SessionState;

// One level, from the moment in which it is chosen to the one in which the player may play. What comes then
// is up to those that follow the level: TutorialSteps, InGameBoosters, LevelWin and LevelLoss.
class GameSessionController
{
public:
    GameSessionController(SessionState& session, Engine::Stage& stage, SwitcherGameController& board,
                          SwitcherGridView& gridView, GoalsAndMoves& goalsAndMoves, GameScreenView& hud,
                          BoosterUnlockedView& boosterUnlocked, InGamePlayerAnimation& avatar,
                          GameThemeManager& themes, GamePluginManager& plugins, TutorialSteps& tutorial,
                          InGameBoosters& boosters, LevelWin& win, LevelLoss& loss,
                          OutOfMovesController& outOfMoves, WinScreenView& winScreen, LevelTracking& tracking,
                          CoinRewardCalculator& rewards, Shared::WorldToGameContext& context,
                          Shared::ILevelProgressionManager& progression,
                          const Shared::IFeatureUnlockManager& features,
                          const Shared::LevelDataLoader& levels, const Shared::ICurrencyInventory& inventory,
                          const Shared::IUserProfileManager& profiles, Shared::CoinCounterView& coinCounter,
                          Shared::GoalIconFactory& goalIcons, const Core::IKeyValueStore& preferences,
                          Core::VorskHaptics& haptics, Audio::IAudioService& audio,
                          const Core::ApplicationStart& start);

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

    SessionState& _session;
    Engine::Stage& _stage;
    SwitcherGameController& _board;
    SwitcherGridView& _gridView;
    GoalsAndMoves& _goalsAndMoves;
    GameScreenView& _hud;
    BoosterUnlockedView& _boosterUnlocked;
    InGamePlayerAnimation& _avatar;
    GameThemeManager& _themes;
    GamePluginManager& _plugins;
    TutorialSteps& _tutorial;
    InGameBoosters& _boosters;
    LevelWin& _win;
    LevelLoss& _loss;
    OutOfMovesController& _outOfMoves;
    WinScreenView& _winScreen;
    LevelTracking& _tracking;
    CoinRewardCalculator& _rewards;
    Shared::WorldToGameContext& _context;
    Shared::ILevelProgressionManager& _progression;
    const Shared::IFeatureUnlockManager& _features;
    const Shared::LevelDataLoader& _levels;
    const Shared::ICurrencyInventory& _inventory;
    const Shared::IUserProfileManager& _profiles;
    Shared::CoinCounterView& _coinCounter;
    Shared::GoalIconFactory& _goalIcons;
    const Core::IKeyValueStore& _preferences;
    Core::VorskHaptics& _haptics;
    Audio::IAudioService& _audio;
    const Core::ApplicationStart& _start;

    std::optional<Shared::WorldToGameContext> _ownContext; // which a replay has changed
    std::vector<Engine::Connection> _connections;
    std::vector<Engine::Connection> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
