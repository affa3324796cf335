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

GameSessionController::GameSessionController(
    SessionState& session, Engine::Stage& stage, SwitcherGameController& board, SwitcherGridView& gridView,
    GoalsAndMoves& goalsAndMoves, GameScreenView& hud, BoosterUnlockedView& boosterUnlocked,
    InGamePlayerAnimation& avatar, GameThemeManager& themes, GamePluginManager& plugins,
    TutorialSteps& tutorial, InGameBoosters& boosters, LevelWin& win, LevelLoss& loss,
    OutOfMovesController& outOfMoves, WinScreenView& winScreen, LevelTracking& tracking,
    CoinRewardCalculator& rewards, Shared::WorldToGameContext& context,
    Shared::ILevelProgressionManager& progression, const Shared::IFeatureUnlockManager& features,
    const Shared::LevelDataLoader& levels, const Shared::ICurrencyInventory& inventory,
    const Shared::IUserProfileManager& profiles, Shared::CoinCounterView& coinCounter,
    Shared::GoalIconFactory& goalIcons, const Core::IKeyValueStore& preferences, Core::VorskHaptics& haptics,
    Audio::IAudioService& audio, const Core::ApplicationStart& start)
    : _session(session)
    , _stage(stage)
    , _board(board)
    , _gridView(gridView)
    , _goalsAndMoves(goalsAndMoves)
    , _hud(hud)
    , _boosterUnlocked(boosterUnlocked)
    , _avatar(avatar)
    , _themes(themes)
    , _plugins(plugins)
    , _tutorial(tutorial)
    , _boosters(boosters)
    , _win(win)
    , _loss(loss)
    , _outOfMoves(outOfMoves)
    , _winScreen(winScreen)
    , _tracking(tracking)
    , _rewards(rewards)
    , _context(context)
    , _progression(progression)
    , _features(features)
    , _levels(levels)
    , _inventory(inventory)
    , _profiles(profiles)
    , _coinCounter(coinCounter)
    , _goalIcons(goalIcons)
    , _preferences(preferences)
    , _haptics(haptics)
    , _audio(audio)
    , _start(start)
{
}

GameSessionController::~GameSessionController()
{
    if (_ownContext)
        _context = *_ownContext;
}

// --- The level is built

Switcher::LevelData GameSessionController::LoadLevel(int level) const
{
    if (_start.IsTesting && !_start.LevelOverride.empty())
        return Switcher::ReadLevel(_start.LevelOverride);
    Switcher::LevelData data;
    try
    {
        data = _levels.LoadFromProgression(level).value_or(DefaultLevelData(_board.Settings().DefaultLevel));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
        data = DefaultLevelData(_board.Settings().DefaultLevel);
    }
    if (level == 1 && data.TutorialConfig)
        data.TutorialConfig->allowedToLose = false;
    return data;
}

Engine::Task<> GameSessionController::StartAsync()
{
    SetupHud();
    _progression.StartingNewLevel();
    _boosters.SetupButtons();

    Switcher::LevelData data = LoadLevel(_progression.CalculateCurrentLevel());
    const Switcher::LevelConfigData config = *data.Config;
    co_await _goalIcons.LoadAllAssetsAsync();
    co_await _stage.Clock.NextFrame(); // the bars, the board and the scene around it fill one each
    co_await _board.StartAsync(std::move(data));
    LiftItems(_gridView);
    co_await _stage.Clock.NextFrame();
    co_await SetupTheme(config, false);
    _avatar.SetStartAvatarAnimation();
    FollowLevel();

    _rewards.SetupRewardCalculator(config.GetDifficultyFromTags());
    _hud.SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode, _context.EndOfContent);
    _outOfMoves.SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode,
                                        _context.EndOfContent);
    _tracking.TrackStartLevel(_board.Seed());
    co_await _plugins.OnGameSessionStart();
}

Engine::Task<> GameSessionController::SetupTheme(const Switcher::LevelConfigData& level, bool isReplay)
{
    return _themes.SetupTheme(
        level, &_profiles.PlayerUserProfile(), [this] { _board.Simulation().EndSequence().AllowSkip = true; },
        isReplay, !isReplay && _features.UnlocksAtCurrentLevel(FeatureId::FirstRescue));
}

void GameSessionController::SetupHud()
{
    _coinCounter.UpdateCoinLabel(_inventory.Amount(Consumable::Coin));
    const auto showReward = [this](std::int32_t coins) { _hud.SetRewardCoinNumber(coins); };
    _connections.push_back(_inventory.CurrencyChanged.Connect(
        [this](Consumable consumable, std::int32_t amount, std::int32_t)
        {
            if (consumable == Consumable::Coin)
                _coinCounter.UpdateCoinLabel(amount);
        }));
    _connections.push_back(_rewards.OnRewardChanged.Connect(showReward));
    _connections.push_back(_rewards.SetAndBounceCoinNumber.Connect(showReward));

    const Shared::Online::UserProfile* target = _context.SaveLureTarget ? &*_context.SaveLureTarget : nullptr;
    const Shared::Online::UserProfile& player = _profiles.PlayerUserProfile();
    _hud.StartSetup(target ? target : &player, target, &player);
}

void GameSessionController::FollowLevel()
{
    _goalsAndMoves.FollowLevel();
    _tutorial.FollowLevel();
    _boosters.FollowLevel();
    _win.FollowLevel();
    _loss.FollowLevel();

    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    _level.clear();
    _level.push_back(simulation.MoveCountChanged.Connect([this](int moves, bool isIncrement)
                                                         { OnMoveCountChanged(moves, isIncrement); }));
    _level.push_back(simulation.AllGoalsCompleted.Connect([this] { _session.TryEnd(); }));
    _level.push_back(simulation.SpecialItemActivated.Connect(
        [this](Switcher::GridItem&, Switcher::GridItem* other)
        {
            if (other) // two of them together
                _avatar.SetAvatarAnimation(GameAnimation::SpecialItemActived);
        }));
    _level.push_back(simulation.StreakBoosterSpawned.Connect([this] { _haptics.MediumHaptic(); }));
    _level.push_back(simulation.SwitcherItemCreatedFromZandor.Connect([this] { _haptics.LightHaptic(); }));
}

void GameSessionController::OnMoveCountChanged(int moves, bool isIncrement)
{
    if (_session.Phase == SwitcherGameState::PostGame)
        return;
    auto* petBoard = FindPetSimulation(_board.Simulation());
    if (petBoard && _themes.OnMoveMade(moves) && !isIncrement)
        petBoard->GetPlayerPetManager().OnThreat();
    if (moves <= fewMoves)
        _avatar.SetAvatarAnimation(GameAnimation::LowMovesLeft);
}

// --- The level opens

Engine::Task<> GameSessionController::PostStart()
{
    if (_preferences.GetInt(allowPreBoostersKey, 1) == 0)
    {
        _context.PreGameBoosters.clear();
        _context.WinStreakBoosters.clear();
    }
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    simulation.Input().InputLocked = true;
    if (_progression.CurrentLevel() != 1)
    {
        _hud.ShowBottomBar();
        _hud.ShowTopBar();
    }
    co_await UnlockFeaturesAsync();
    _tasks.Start(PlayStartSoundAsync());
    co_await _themes.OnGameStart();
    co_await _plugins.OnGamePostStart();
    if (simulation.PetBoard())
        co_await IntroducePetAsync();

    co_await DropInItemsAsync(_gridView);
    co_await _board.TriggerPiecesTransformationAsync();
    _board.MakeSwitcherActive();
    _themes.PostStartSetup();
    co_await _board.TriggerBoosterSequencesAsync(
        {_context.PreGameBoosters.begin(), _context.PreGameBoosters.end()},
        {_context.WinStreakBoosters.begin(), _context.WinStreakBoosters.end()});
    if (simulation.PetBoard())
        _gridView.DirectionHintSwitcher();
    _tutorial.ShowFirstStep();
    simulation.Input().InputLocked = false;
    if (_session.Phase == SwitcherGameState::PreGame) // and not left again
        _session.Phase = SwitcherGameState::InGame;
}

Engine::Task<> GameSessionController::UnlockFeaturesAsync()
{
    const std::vector<FeatureId> features = _features.QueryUnlocked(_progression.CurrentLevel());
    co_await _boosterUnlocked.Show(features);
    if (std::ranges::find(features, FeatureId::Pet) != features.end())
        co_await _themes.ShowMissingPoster();
}

Engine::Task<> GameSessionController::PlayStartSoundAsync()
{
    co_await _stage.Clock.NextFrame();
    const auto* petBoard = FindPetSimulation(_board.Simulation());
    _audio.PlayEvent(!petBoard ? AudioEvents::LevelStart
                     : petBoard->PetModeType() == Switcher::ZandorModeType::Lure
                         ? AudioEvents::ZandorStartLure
                         : AudioEvents::ZandorStartSave);
}

Engine::Task<> GameSessionController::IntroducePetAsync()
{
    if (_preferences.GetInt(skipSwipeKey, 0) == 1)
        co_return;
    const auto& target = _context.SaveLureTarget;
    const auto& petBoard = *FindPetSimulation(_board.Simulation());
    co_await _hud.ShowPetSwipe(petBoard.PetModeType(),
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
    _session.IsReplay = false;
    _hud.ShowBottomBar();
    _hud.ShowTopBar();
    _outOfMoves.HideContinueSwipe();
    _winScreen.Hide();
    const Switcher::LevelConfigData config = *level.Config;
    _themes.TearDown();
    co_await _board.StartAsync(std::move(level));
    co_await SetupTheme(config, true);
    FollowLevel();
    _board.MakeSwitcherActive();
    co_await _board.TriggerBoosterSequencesAsync({}, {});
    _session.Phase = SwitcherGameState::InGame;
}

Engine::Task<> GameSessionController::PlayReplay(ReplayLevelData data)
{
    _session.IsReplay = true;
    if (!_ownContext)
        _ownContext = _context;
    _context.EndOfContent = data.Replay.EndOfContent;
    if (data.Level.Config->ZandorMode)
        _context.SaveLureTarget = data.Replay.UserProfile;
    _themes.TearDown();
    co_await _board.InitializeFromReplayData(data);
    co_await SetupTheme(*data.Level.Config, true);
    FollowLevel();
    co_await _board.TriggerPiecesTransformationAsync();
    _board.MakeSwitcherActive();
    _themes.PostStartSetup();
    co_await _board.TriggerBoosterSequencesAsync(data.PreGameBoosters, data.WinStreak);
    _session.Phase = SwitcherGameState::InGame;
}

void GameSessionController::StopReplay()
{
    _board.StopReplay();
}

} // namespace Vorsk::Game
