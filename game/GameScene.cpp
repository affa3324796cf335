#include "game/GameScene.h"

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "game/GoalsAndMoves.h"
#include "game/LevelLine.h"
#include "game/SwitcherAudio.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewFactory.h"
#include "game/themes/GameThemeManager.h"
#include "game/tutorial/LevelTutorials.h"
#include "game/views/AboveInterface.h"
#include "game/views/BoosterStreakAnim.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/GridItemViewFactory.h"
#include "game/views/LoadedLevelContainer.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/SwitcherInGameBoosterView.h"
#include "game/views/TileHighlighter.h"
#include "game/views/VfxFactory.h"
#include "game/views/ViewJobs.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/popups/AboveDimmer.h"

#include <chrono>
#include <optional>

namespace Vorsk::Game
{

using Audio::AudioEvents;

GameScene::GameScene(Engine::Scope& app, const Installer& install)
    : _scene(
          app.Get<Engine::Stage>().Build(app.Get<Engine::Assets>().Get<Engine::Template>("game/Game")->Root(),
                                         app.Get<Engine::Stage>().Root()))
    , _scope(
          [&](Engine::ContainerBuilder& builder)
          {
              Install(builder);
              if (install)
                  install(builder, _scene);
          },
          &app)
    , _audio(app.Get<Audio::IAudioService>())
    , _ticked(_scene.Stage().Ticked.Connect([this] { _scope.Tick(); }))
{
    _scene.SetServices(_scope);
    _scene.Stage().Wake(_scene);
}

GameScene::~GameScene()
{
    StopAllLoopingSounds(_audio);
    _scene.Destroy();
}

void GameScene::Install(Engine::ContainerBuilder& builder)
{
    builder.Instance(*_scene.FindInTree<SwitcherGridView>());
    builder.Instance(*_scene.FindInTree<ScreenShake>());
    builder.Instance(*_scene.FindInTree<SwitcherInGameBoosterView>());
    builder.Instance(*_scene.FindInTree<AboveInterface>());
    builder.Instance(*_scene.FindInTree<Shared::AboveDimmer>());
    builder.Instance(*_scene.FindInTree<GameScreenView>());
    InstallLevelTutorials(builder, _scene);
    builder.Instance(*_scene.FindInTree<Shared::CanvasEffectPlayer>());
    builder.Instance(*_scene.FindInTree<PetBoardView>());
    builder.Single<GridItemViewFactory>();
    builder.Single<PetViewFactory>();
    builder.Single<VfxFactory>(
        [this](Engine::Scope& scope) {
            return std::make_unique<VfxFactory>(scope.Get<Engine::Assets>(), _scene.AddChild("Idle effects"));
        });
    builder.Single<RippleController>();
    builder.Single<TileHighlighter>();
    builder.Single<CoinSwitcherSpawnHandle>(
        [this](Engine::Scope& scope)
        {
            return std::make_unique<CoinSwitcherSpawnHandle>(
                scope.Get<SwitcherGridView>(), scope.Get<VfxFactory>(),
                scope.Get<Shared::CanvasEffectPlayer>(), scope.Get<CoinRewardCalculator>(),
                scope.Get<Audio::IAudioService>(), scope.Get<AboveInterface>(),
                CoinSwitcherSpawnHandle::Targets{[this](Switcher::GridItemType type)
                                                 { return Hud().GetTargetPos(type); },
                                                 [this] { return Hud().GetTargetPos(); }});
        });
    builder.Single<SharedViewContainer>(
        [](Engine::Scope& scope)
        {
            return std::make_unique<SharedViewContainer>(SharedViewContainer{
                scope.Get<SwitcherGridView>(), scope.Get<SwitcherGameSettings>(),
                scope.Get<Shared::WorldToGameContext>(), scope.Get<VfxFactory>(),
                scope.Get<RippleController>(), scope.Get<TileHighlighter>(), scope.Get<ScreenShake>(),
                scope.Get<Audio::IAudioService>(), scope.Get<Core::VorskHaptics>(),
                scope.Get<SwitcherInGameBoosterView>(), scope.Get<Core::RandomSource>()});
        });
    builder.Instance(*_scene.FindInTree<BoosterStreakAnim>());
    builder.Single<CoinRewardCalculator>();
    builder.Single<LoadedLevelContainer>();
    builder.Single<SwitcherGameController>();
    builder.Single<GoalsAndMoves>();
}

SwitcherGameController& GameScene::Controller()
{
    return _scope.Get<SwitcherGameController>();
}

LevelLine& GameScene::Line()
{
    return *_scene.FindInTree<LevelLine>();
}

GameThemeManager& GameScene::Theme()
{
    return *_scene.FindInTree<GameThemeManager>();
}

GameScreenView& GameScene::Hud()
{
    return *_scene.FindInTree<GameScreenView>();
}

void GameScene::ShowLevel()
{
    Line().Follow(Controller().Simulation());
    const Shared::Online::UserProfile player{.avatar = GameThemeManager::OnboardingAvatar};
    Hud().StartSetup(&player, nullptr, &player);
    Hud().SetAvatarAnimation(Shared::AvatarViewAnimation::Idle2, true, false);
    for (const Shared::Consumable booster : Shared::CurrencyGroup::InGameBoosters)
        Hud().bottomBarView->SetBoosterAmount(booster, GameBottomBarView::Locked);
    _scope.Get<GoalsAndMoves>().FollowLevel();
    Hud().ShowTopBar();
    Hud().ShowBottomBar();
}

Engine::Task<bool> GameScene::PlayAsync(Switcher::LevelData level)
{
    SwitcherGameController& controller = Controller();
    co_await _scope.Get<Shared::GoalIconFactory>().LoadAllAssetsAsync();
    level.TutorialConfig = Switcher::TutorialConfig(); // nobody would show its steps
    const Switcher::LevelConfigData config = *level.Config;
    co_await controller.StartAsync(std::move(level));
    Switcher::SwitcherSimulation& simulation = controller.Simulation();
    co_await Theme().SetupTheme(
        config, [&simulation] { simulation.EndSequence().AllowSkip = true; }, false, false);
    Hud().SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode, false);
    ShowLevel();
    _audio.PlayEvent(AudioEvents::GameMusic);
    _audio.PlayEvent(AudioEvents::LevelStart);
    co_await DropInItemsAsync(_scope.Get<SwitcherGridView>());

    const bool isWon = co_await PlayToItsEndAsync(controller);
    controller.SwapStateTooFullStop();
    StopAllLoopingSounds(_audio);
    _audio.PlayEvent(isWon ? AudioEvents::LevelComplete : AudioEvents::LevelFail);
    Line().ShowResult(isWon);

    // A touch that was still meant for the board is not an answer.
    Engine::Stage& stage = _scene.Stage();
    co_await stage.Clock.DelayAsync(std::chrono::milliseconds(700));
    co_await stage.Clock.WaitUntilAsync([&stage] { return stage.Input.WentDown(); });
    co_return isWon;
}

Engine::Task<bool> GameScene::PlayToItsEndAsync(SwitcherGameController& controller)
{
    Switcher::SwitcherSimulation& simulation = controller.Simulation();
    Engine::Stage& stage = _scene.Stage();
    std::optional<bool> isWon;
    const Engine::Connection connections[] = {
        simulation.LevelCompletedPre.Connect([this](int movesLeft) { return TellOfWinAsync(movesLeft); }),
        simulation.LevelCompletedPost.Connect([&isWon] { isWon = true; }),
        simulation.LevelFailed.Connect([&isWon] { isWon = false; }),
        simulation.NoMorePossibleMoves.Connect([&isWon] { isWon = false; }),
        simulation.TriggerGameWonMusic.Connect([this] { _audio.PlayEvent(AudioEvents::GameCelebrateMusic); }),
        simulation.TriggerCelebrationCallback.Connect([this] { return CelebrateAsync(); }),
        simulation.EndSequenceBoosterEffect.Connect([this](Switcher::GridCoordinate cell)
                                                    { Line().Start(SendSparkAsync(cell)); }),
        stage.Ticked.Connect(
            [&]
            {
                if (stage.Input.WentDown())
                    simulation.GlobalInput.Raise();
            })};
    simulation.Input().InputLocked = true;
    co_await controller.TriggerPiecesTransformationAsync();
    controller.MakeSwitcherActive();
    const Shared::WorldToGameContext& context = _scope.Get<Shared::WorldToGameContext>();
    co_await controller.TriggerBoosterSequencesAsync(
        {context.PreGameBoosters.begin(), context.PreGameBoosters.end()},
        {context.WinStreakBoosters.begin(), context.WinStreakBoosters.end()});
    simulation.Input().InputLocked = false;
    co_await stage.Clock.WaitUntilAsync([&isWon] { return isWon.has_value(); });
    co_return *isWon;
}

Engine::Task<> GameScene::TellOfWinAsync(int movesLeft)
{
    Won.Raise(movesLeft);
    co_return;
}

Engine::Task<> GameScene::CelebrateAsync()
{
    StopAllLoopingSounds(_audio);
    _audio.PlayEvent(AudioEvents::Petastic);
    co_await Theme().PlayCelebrationSequence();
    _audio.StopEvent(AudioEvents::Petastic);
}

// A move that is left over flies to the cell where it turns into a power-up.
Engine::Task<> GameScene::SendSparkAsync(Switcher::GridCoordinate cell)
{
    _audio.PlayEvent(AudioEvents::EndSequenceBoosterSpawn);
    const SwitcherGridView& board = _scope.Get<SwitcherGridView>();
    const Engine::Vec3f moves = Hud().GetMovesPos();
    const Engine::Vec3f from =
        board.Camera->ToWorld(Engine::Canvas::ToScreen(_scene.Stage().Screen, {moves.x, moves.y}));
    co_await Line().SendSparkAsync(from, board.TransformSwitcherCoordToWorld(cell));
    _scope.Get<Core::VorskHaptics>().LightHaptic();
}

} // namespace Vorsk::Game
