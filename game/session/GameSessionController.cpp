#include "game/session/GameSessionController.h"

#include "core/ApplicationStart.h"
#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "game/DefaultLevel.h"
#include "game/GoalsAndMoves.h"
#include "game/SwitcherGameController.h"
#include "game/hud/BoosterUnlockedView.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/session/GamePluginManager.h"
#include "game/session/ILevelTesting.h"
#include "game/session/InGameBoosters.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelTracking.h"
#include "game/session/LevelWin.h"
#include "game/session/OutOfMovesController.h"
#include "game/session/SessionState.h"
#include "game/session/TutorialSteps.h"
#include "game/session/WinScreenView.h"
#include "game/themes/GameThemeManager.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/ViewJobs.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "people/IUserProfileManager.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/views/CoinCounterView.h"

#include <algorithm>

namespace Vorsk::Game
{

using Audio::AudioEvents;
using Shared::Consumable;
using Shared::FeatureId;

namespace
{

constexpr int fewMoves = 3;

// Developers set these.
constexpr auto allowPreBoostersKey = "AllowPreBoostersPrefKey";
constexpr auto skipSwipeKey = "SkippingSwipePlayerPrefKey";

} // namespace

GameSessionController::GameSessionController(const Parties& parties)
    : _with(parties)
{
}

GameSessionController::~GameSessionController()
{
    if (_ownContext)
        _with.Context = *_ownContext;
}

// --- The level is built

Switcher::LevelData GameSessionController::LoadLevel(int level) const
{
    if (_with.Start.IsTesting && !_with.Start.LevelOverride.empty())
        return Switcher::ReadLevel(_with.Start.LevelOverride);
    if (std::optional<Switcher::LevelData> chosen = _with.Testing.TakeLevel(_with.Context))
        return *std::move(chosen);
    Switcher::LevelData data;
    try
    {
        data = _with.Levels.LoadFromProgression(level).value_or(
            DefaultLevelData(_with.Board.Settings().DefaultLevel));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
        data = DefaultLevelData(_with.Board.Settings().DefaultLevel);
    }
    if (level == 1 && data.TutorialConfig)
        data.TutorialConfig->allowedToLose = false;
    return data;
}

Engine::Task<> GameSessionController::StartAsync()
{
    SetupHud();
    _with.Progression.StartingNewLevel();
    _with.Boosters.SetupButtons();

    Switcher::LevelData data = LoadLevel(_with.Progression.CalculateCurrentLevel());
    const Switcher::LevelConfigData config = *data.Config;
    co_await _with.GoalIcons.LoadAllAssetsAsync();
    co_await _with.Stage.Clock.NextFrame(); // the bars, the board and the scene around it fill one each
    co_await _with.Board.StartAsync(std::move(data), _with.Profiles.PlayerUserProfile());
    LiftItems(_with.GridView);
    co_await _with.Stage.Clock.NextFrame();
    co_await SetupTheme(config, false);
    _with.Avatar.SetStartAvatarAnimation();
    FollowLevel();

    _with.Rewards.SetupRewardCalculator(config.GetDifficultyFromTags());
    _with.Hud.SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode,
                                      _with.Context.EndOfContent);
    _with.OutOfMoves.SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode,
                                             _with.Context.EndOfContent);
    _with.Tracking.TrackStartLevel(_with.Board.Seed());
    co_await _with.Plugins.OnGameSessionStart();
}

Engine::Task<> GameSessionController::SetupTheme(const Switcher::LevelConfigData& level, bool isReplay)
{
    return _with.Themes.SetupTheme(
        level, &_with.Profiles.PlayerUserProfile(),
        [this] { _with.Board.Simulation().EndSequence().AllowSkip = true; }, isReplay,
        !isReplay && _with.Features.UnlocksAtCurrentLevel(FeatureId::FirstRescue));
}

void GameSessionController::SetupHud()
{
    _with.CoinCounter.UpdateCoinLabel(_with.Inventory.Amount(Consumable::Coin));
    const auto showReward = [this](std::int32_t coins) { _with.Hud.SetRewardCoinNumber(coins); };
    _connections.push_back(_with.Inventory.CurrencyChanged.Connect(
        [this](Consumable consumable, std::int32_t amount, std::int32_t)
        {
            if (consumable == Consumable::Coin)
                _with.CoinCounter.UpdateCoinLabel(amount);
        }));
    _connections.push_back(_with.Rewards.OnRewardChanged.Connect(showReward));
    _connections.push_back(_with.Rewards.SetAndBounceCoinNumber.Connect(showReward));

    const Shared::Online::UserProfile* target =
        _with.Context.SaveLureTarget ? &*_with.Context.SaveLureTarget : nullptr;
    const Shared::Online::UserProfile& player = _with.Profiles.PlayerUserProfile();
    _with.Hud.StartSetup(target ? target : &player, target, &player);
}

void GameSessionController::FollowLevel()
{
    _with.Goals.FollowLevel();
    _with.Tutorial.FollowLevel();
    _with.Boosters.FollowLevel();
    _with.Win.FollowLevel();
    _with.Loss.FollowLevel();

    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    _level.clear();
    _level.push_back(simulation.MoveCountChanged.Connect([this](int moves, bool isIncrement)
                                                         { OnMoveCountChanged(moves, isIncrement); }));
    _level.push_back(simulation.AllGoalsCompleted.Connect([this] { _with.Session.TryEnd(); }));
    _level.push_back(simulation.SpecialItemActivated.Connect(
        [this](Switcher::GridItem&, Switcher::GridItem* other)
        {
            if (other) // two of them together
                _with.Avatar.SetAvatarAnimation(GameAnimation::SpecialItemActived);
        }));
    _level.push_back(simulation.StreakBoosterSpawned.Connect([this] { _with.Haptics.MediumHaptic(); }));
    _level.push_back(
        simulation.SwitcherItemCreatedFromZandor.Connect([this] { _with.Haptics.LightHaptic(); }));
}

void GameSessionController::OnMoveCountChanged(int moves, bool isIncrement)
{
    if (_with.Session.Phase == SwitcherGameState::PostGame)
        return;
    auto* petBoard = FindPetSimulation(_with.Board.Simulation());
    if (petBoard && _with.Themes.OnMoveMade(moves) && !isIncrement)
        petBoard->GetPlayerPetManager().OnThreat();
    if (moves <= fewMoves)
        _with.Avatar.SetAvatarAnimation(GameAnimation::LowMovesLeft);
}

// --- The level opens

Engine::Task<> GameSessionController::PostStart()
{
    if (_with.Preferences.GetInt(allowPreBoostersKey, 1) == 0)
    {
        _with.Context.PreGameBoosters.clear();
        _with.Context.WinStreakBoosters.clear();
    }
    Switcher::SwitcherSimulation& simulation = _with.Board.Simulation();
    simulation.Input().InputLocked = true;
    if (_with.Progression.CurrentLevel() != 1)
    {
        _with.Hud.ShowBottomBar();
        _with.Hud.ShowTopBar();
    }
    co_await UnlockFeaturesAsync();
    _tasks.Start(PlayStartSoundAsync());
    co_await _with.Themes.OnGameStart();
    co_await _with.Plugins.OnGamePostStart();
    if (simulation.PetBoard())
        co_await IntroducePetAsync();

    co_await DropInItemsAsync(_with.GridView);
    co_await _with.Board.TriggerPiecesTransformationAsync();
    _with.Board.MakeSwitcherActive();
    _with.Themes.PostStartSetup();
    co_await _with.Board.TriggerBoosterSequencesAsync(
        {_with.Context.PreGameBoosters.begin(), _with.Context.PreGameBoosters.end()},
        {_with.Context.WinStreakBoosters.begin(), _with.Context.WinStreakBoosters.end()});
    if (simulation.PetBoard())
        _with.GridView.DirectionHintSwitcher();
    _with.Tutorial.ShowFirstStep();
    simulation.Input().InputLocked = false;
    if (_with.Session.Phase == SwitcherGameState::PreGame) // and not left again
        _with.Session.Phase = SwitcherGameState::InGame;
}

Engine::Task<> GameSessionController::UnlockFeaturesAsync()
{
    const std::vector<FeatureId> features = _with.Features.QueryUnlocked(_with.Progression.CurrentLevel());
    co_await _with.BoosterUnlocked.Show(features);
    if (std::ranges::find(features, FeatureId::Pet) != features.end())
        co_await _with.Themes.ShowMissingPoster();
}

Engine::Task<> GameSessionController::PlayStartSoundAsync()
{
    co_await _with.Stage.Clock.NextFrame();
    const auto* petBoard = FindPetSimulation(_with.Board.Simulation());
    _with.Audio.PlayEvent(!petBoard ? AudioEvents::LevelStart
                          : petBoard->PetModeType() == Switcher::ZandorModeType::Lure
                              ? AudioEvents::ZandorStartLure
                              : AudioEvents::ZandorStartSave);
}

Engine::Task<> GameSessionController::IntroducePetAsync()
{
    if (_with.Preferences.GetInt(skipSwipeKey, 0) == 1)
        co_return;
    const auto& target = _with.Context.SaveLureTarget;
    const auto& petBoard = *FindPetSimulation(_with.Board.Simulation());
    co_await _with.Hud.ShowPetSwipe(petBoard.PetModeType(),
                                    target && target->pet ? target->pet->name.value_or("Pet") : "Pet");
}

// --- Again

Engine::Task<> GameSessionController::RestartLevel(int level)
{
    return RestartAsync(LoadLevel(level));
}

Engine::Task<> GameSessionController::RestartLevelFromJson(std::string level)
{
    return RestartAsync(Switcher::ReadLevel(level));
}

Engine::Task<> GameSessionController::RestartAsync(Switcher::LevelData level)
{
    _with.Session.IsReplay = false;
    _with.Hud.ShowBottomBar();
    _with.Hud.ShowTopBar();
    _with.OutOfMoves.HideContinueSwipe();
    _with.WinScreen.Hide();
    const Switcher::LevelConfigData config = *level.Config;
    _with.Themes.TearDown();
    co_await _with.Board.StartAsync(std::move(level));
    co_await SetupTheme(config, true);
    FollowLevel();
    _with.Board.MakeSwitcherActive();
    co_await _with.Board.TriggerBoosterSequencesAsync({}, {});
    _with.Session.Phase = SwitcherGameState::InGame;
}

Engine::Task<> GameSessionController::PlayReplay(ReplayLevelData data)
{
    _with.Session.IsReplay = true;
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
    co_await SetupTheme(*data.Level.Config, true);
    FollowLevel();
    co_await _with.Board.TriggerPiecesTransformationAsync();
    _with.Board.MakeSwitcherActive();
    _with.Themes.PostStartSetup();
    co_await _with.Board.TriggerBoosterSequencesAsync(data.PreGameBoosters, data.WinStreak);
    _with.Session.Phase = SwitcherGameState::InGame;
}

void GameSessionController::StopReplay()
{
    _with.Board.StopReplay();
}

} // namespace Vorsk::Game
