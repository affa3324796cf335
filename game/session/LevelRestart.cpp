#include "game/session/LevelRestart.h"

#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/session/GameSessionController.h"
#include "game/session/OutOfMovesController.h"
#include "game/session/SessionState.h"
#include "game/session/WinScreenView.h"
#include "game/themes/GameThemeManager.h"

#include <utility>

namespace Vorsk::Game
{

LevelRestart::~LevelRestart()
{
    if (_ownContext)
        _with.Context = *_ownContext;
}

Engine::Task<> LevelRestart::RestartLevel(int level)
{
    return RestartAsync(_with.Session.LoadLevel(level));
}

Engine::Task<> LevelRestart::RestartLevelFromJson(std::string level)
{
    return RestartAsync(Switcher::ReadLevel(level));
}

Engine::Task<> LevelRestart::RestartAsync(Switcher::LevelData level)
{
    _with.State.IsReplay = false;
    _with.Hud.ShowBottomBar();
    _with.Hud.ShowTopBar();
    _with.OutOfMoves.HideContinueSwipe();
    _with.WinScreen.Hide();
    const Switcher::LevelConfigData config = *level.Config;
    _with.Themes.TearDown();
    co_await _with.Board.StartAsync(std::move(level));
    co_await _with.Session.SetupTheme(config, true);
    _with.Session.FollowLevel();
    _with.Board.MakeSwitcherActive();
    co_await _with.Board.TriggerBoosterSequencesAsync({}, {});
    _with.State.Phase = SwitcherGameState::InGame;
}

Engine::Task<> LevelRestart::PlayReplay(ReplayLevelData data)
{
    _with.State.IsReplay = true;
    if (!_ownContext)
        _ownContext = _with.Context;
    _with.Context.EndOfContent = data.Replay.EndOfContent;
    if (data.Level.Config->ZandorMode)
        _with.Context.SaveLureTarget = data.Replay.UserProfile;
    _with.Themes.TearDown();
    co_await _with.Board.InitializeFromReplayData(data);
    const Shared::Online::UserProfile* player = data.Replay.UserProfile ? &*data.Replay.UserProfile : nullptr;
    _with.Hud.avatarContainerView->SetupAvatarContainer(player, _with.Context.SaveLureTarget.has_value(),
                                                        player);
    co_await _with.Session.SetupTheme(*data.Level.Config, true);
    _with.Session.FollowLevel();
    co_await _with.Board.TriggerPiecesTransformationAsync();
    _with.Board.MakeSwitcherActive();
    _with.Themes.PostStartSetup();
    co_await _with.Board.TriggerBoosterSequencesAsync(data.PreGameBoosters, data.WinStreak);
    _with.State.Phase = SwitcherGameState::InGame;
}

void LevelRestart::StopReplay()
{
    _with.Board.StopReplay();
}

} // namespace Vorsk::Game
