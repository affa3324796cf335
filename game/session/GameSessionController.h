#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/LevelData.h"

#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Core
{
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
class OutOfLivesView;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class CoinRewardCalculator;
class GamePluginManager;
class GameScreenView;
class GameThemeManager;
class GoalsAndMoves;
class BoosterButtons;
class InGamePlayerAnimation;
class LevelLoss;
class LevelTracking;
class LevelWin;
class OutOfMovesController;
class SwitcherGameController;
class SwitcherGridView;
class TutorialSteps;
struct ILevelTesting;
struct SessionState;

// Builds a level from the moment in which it is chosen. LevelOpening shows it; what comes then is up to those
// that follow the level: TutorialSteps, BoosterButtons, LevelWin and LevelLoss.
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
        InGamePlayerAnimation& Avatar;
        GameThemeManager& Themes;
        GamePluginManager& Plugins;
        TutorialSteps& Tutorial;
        BoosterButtons& Boosters;
        LevelWin& Win;
        LevelLoss& Loss;
        OutOfMovesController& OutOfMoves;
        LevelTracking& Tracking;
        ILevelTesting& Testing;
        CoinRewardCalculator& CoinReward;
        Shared::WorldToGameContext& Context;
        Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::LevelDataLoader& Levels;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::IUserProfileManager& Profiles;
        Shared::CoinCounterView& CoinCounter;
        Shared::OutOfLivesView& OutOfLives;
        Shared::GoalIconFactory& GoalIcons;
        Core::VorskHaptics& Haptics;
        const Core::ApplicationStart& Start;
    };

    explicit GameSessionController(const Parties& parties)
        : _with(parties)
    {
    }
    ~GameSessionController();

    // Builds the player's next level.
    Engine::Task<> StartAsync();

    // The steps of that, for another level in the same scene.
    Switcher::LevelData LoadLevel(int level) const;
    Engine::Task<> SetupTheme(const Switcher::LevelConfigData& level, bool isReplay);
    void FollowLevel();

private:
    void SetupHud();
    void OnMoveCountChanged(int moves, bool isIncrement);

    const Parties _with;
    std::vector<Engine::Connection> _connections;
    std::vector<Engine::Connection> _level;
};

} // namespace Vorsk::Game
