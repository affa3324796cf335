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
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class CoinRewardCalculator;
class CoinSwitcherSpawnHandle;
class GamePluginManager;
class GameScreenView;
class GameThemeManager;
class InGameBoosters;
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
    LevelWin(const SessionState& session, Engine::Stage& stage, SwitcherGameController& board,
             SwitcherGridView& gridView, GameScreenView& hud, WinScreenView& winScreen,
             GameThemeManager& themes, InGamePlayerAnimation& avatar, InGameBoosters& boosters,
             CoinSwitcherSpawnHandle& coins, CoinRewardCalculator& rewards, LevelResult& result,
             GamePluginManager& plugins, const LoadedLevelContainer& loadedLevel,
             const Shared::WorldToGameContext& context, const Shared::ILevelProgressionManager& progression,
             Shared::CanvasEffectPlayer& effects, const Shared::LocalizationUtil& texts,
             Core::CurrentApplicationSessionData& sessionData, Core::VorskHaptics& haptics,
             Audio::IAudioService& audio, WayHome& wayHome, const Core::ApplicationStart& start);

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

    const SessionState& _session;
    Engine::Stage& _stage;
    SwitcherGameController& _board;
    SwitcherGridView& _gridView;
    GameScreenView& _hud;
    WinScreenView& _winScreen;
    GameThemeManager& _themes;
    InGamePlayerAnimation& _avatar;
    InGameBoosters& _boosters;
    CoinSwitcherSpawnHandle& _coins;
    CoinRewardCalculator& _rewards;
    LevelResult& _result;
    GamePluginManager& _plugins;
    const LoadedLevelContainer& _loadedLevel;
    const Shared::WorldToGameContext& _context;
    const Shared::ILevelProgressionManager& _progression;
    Shared::CanvasEffectPlayer& _effects;
    const Shared::LocalizationUtil& _texts;
    Core::CurrentApplicationSessionData& _sessionData;
    Core::VorskHaptics& _haptics;
    Audio::IAudioService& _audio;
    WayHome& _wayHome;
    const Core::ApplicationStart& _start;

    bool _isRecorded = false;
    Engine::Connection _continueClicked;
    std::vector<Engine::Connection> _level;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
