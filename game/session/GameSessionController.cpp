#include "game/session/GameSessionController.h"

#include "core/ApplicationStart.h"
#include "core/Debug.h"
#include "core/VorskHaptics.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/ICurrencyInventory.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"
#include "game/DefaultLevel.h"
#include "game/GoalsAndMoves.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/session/BoosterButtons.h"
#include "game/session/GamePluginManager.h"
#include "game/session/ILevelTesting.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelTracking.h"
#include "game/session/LevelWin.h"
#include "game/session/OutOfMovesController.h"
#include "game/session/SessionState.h"
#include "game/session/TutorialSteps.h"
#include "game/themes/GameThemeManager.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/ViewJobs.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/OutOfLivesView.h"
#include "people/IUserProfileManager.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/views/CoinCounterView.h"

#include <exception>
#include <utility>

namespace Vorsk::Game
{

using Shared::FeatureId;

namespace
{

constexpr int fewMoves = 3;

} // namespace

// Whoever has shown them can't hide them any more when the level ends under the popup.
GameSessionController::~GameSessionController()
{
    _with.OutOfLives.Hide();
    _with.CoinCounter.Owner().SetActive(false);
}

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
    // The show plays old levels again, for those who have learned everything.
    if (_with.Context.EndOfContent && data.TutorialConfig)
        data.TutorialConfig->TutorialSteps.clear();
    const Switcher::LevelConfigData config = *data.Config;
    co_await _with.GoalIcons.LoadAllAssetsAsync();
    co_await _with.Stage.Clock.NextFrame(); // the bars, the board and the scene around it fill one each
    co_await _with.Board.StartAsync(std::move(data), _with.Profiles.PlayerUserProfile());
    LiftItems(_with.GridView);
    co_await _with.Stage.Clock.NextFrame();
    co_await SetupTheme(config, false);
    _with.Avatar.SetStartAvatarAnimation();
    FollowLevel();

    _with.CoinReward.SetupRewardCalculator(config.GetDifficultyFromTags());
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
    _connections.push_back(_with.CoinCounter.Follow(_with.Inventory));
    const auto showReward = [this](std::int32_t coins) { _with.Hud.SetRewardCoinNumber(coins); };
    _connections.push_back(_with.CoinReward.OnRewardChanged.Connect(showReward));
    _connections.push_back(_with.CoinReward.SetAndBounceCoinNumber.Connect(showReward));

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

} // namespace Vorsk::Game
