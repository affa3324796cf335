#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/GridCoordinate.h"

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
class CurrentApplicationSessionData;
class VorskHaptics;
struct ApplicationStart;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{
class CanvasEffectPlayer;
class ILevelProgressionManager;
class LocalizationUtil;
class NurtureYard;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class CoinRewardCalculator;
class CoinSwitcherSpawnHandle;
class GamePluginManager;
class GameScreenView;
class GameThemeManager;
class BoosterButtons;
class InGamePlayerAnimation;
class LevelResult;
class LoadedLevelContainer;
class SwitcherGameController;
class SwitcherGridView;
class WayHome;
class WinScreenView;
struct SessionState;

// Leads from the last goal to the way home: the win is recorded, then celebrated, what is left over turns
// into coins, and the player sees what he has won. A touch shortens it.
class LevelWin
{
public:
    struct Parties
    {
        SessionState& Session;
        Engine::Stage& Stage;
        SwitcherGameController& Board;
        SwitcherGridView& GridView;
        GameScreenView& Hud;
        WinScreenView& WinScreen;
        GameThemeManager& Themes;
        InGamePlayerAnimation& Avatar;
        BoosterButtons& Boosters;
        CoinSwitcherSpawnHandle& Coins;
        CoinRewardCalculator& CoinReward;
        LevelResult& Result;
        const Shared::NurtureYard& NurtureYard;
        GamePluginManager& Plugins;
        const LoadedLevelContainer& LoadedLevel;
        const Shared::WorldToGameContext& Context;
        const Shared::ILevelProgressionManager& Progression;
        Shared::CanvasEffectPlayer& CanvasEffects;
        const Shared::LocalizationUtil& Texts;
        Core::CurrentApplicationSessionData& SessionData;
        Core::VorskHaptics& Haptics;
        Audio::IAudioService& Audio;
        WayHome& WayHome;
        const Core::ApplicationStart& Start;
    };

    explicit LevelWin(const Parties& parties);

    // Of the level on the board, in place of any before.
    void FollowLevel();

private:
    void RecordWin();
    Engine::Task<> SimulationOnLevelCompletedPre();
    Engine::Task<> PlayCelebration();
    void SimulationOnLevelCompletedPost();
    Engine::Task<> SendSparkAsync(Switcher::GridCoordinate cell);
    std::string BannerText() const;
    // Only the first levels that can be skipped tell so.
    bool CanShowTapToSkip() const;

    const Parties _with;

    bool _isRecorded = false;
    Engine::Connection _continueClicked;
    std::vector<Engine::Connection> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
