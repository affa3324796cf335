/*
 * Puts one level on the stage and gives it a scope of its own. The constructor builds the
 * game/Game template under the stage's root, then fills the scope with components found in that
 * scene and with services made for this level. What isn't registered here, such as settings or
 * sound, comes from the parent scope. Start activates the scene and ties the scope to the stage's
 * tick. The destructor silences looping sounds and destroys the scene, and the scope goes after
 * it.
 */
#include "game/GameScene.h"

#include "core/ApplicationStart.h"
#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"
#include "game/CousinCurrencyHandle.h"
#include "game/GoalsAndMoves.h"
#include "game/ISwitcherCheatHandle.h"
#include "game/SwitcherAudio.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetViewFactory.h"
#include "game/tutorial/Registration.h"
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
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"

namespace Vorsk::Game
{

// Members are built in the order the class declares them. The scene has to come first, because
// Install searches it while the scope is being filled. _scope and _audio aren't ready at that
// point, so neither installer may use them.
GameScene::GameScene(Engine::Scope& app, const Installer& install)
    : _scene(
          app.Get<Engine::Stage>().Build(app.Get<Engine::Assets>().Get<Engine::Template>("game/Game")->Root(),
                                         app.Get<Engine::Stage>().Root()))
    , _scope(
          [&](Engine::ContainerBuilder& builder)
          {
              Install(builder);
              // The caller's installer runs after Install and gets the finished scene. It is
              // optional, and calling an empty std::function would throw.
              if (install)
                  install(builder, _scene);
          },
          &app)
    , _audio(app.Get<Audio::IAudioService>())
{
    _scene.SetActive(false);
    // The services are set before Wake, so that whatever wakes in the scene can already reach
    // them.
    _scene.SetServices(_scope);
    _scene.Stage().Wake(_scene);
}

GameScene::~GameScene()
{
    // The audio service belongs to the parent scope and outlives the level, so a looping sound
    // would otherwise play on after the scene is gone.
    StopAllLoopingSounds(_audio);
    // _scene is only a reference, so nothing else here would end it. The scope still exists at
    // this point, and with it the services the components use.
    _scene.Destroy();
}

void GameScene::Start()
{
    _scene.SetActive(true);
    // From here on the scope ticks with the stage. _ticked is declared after _scope and is
    // therefore destroyed before it, so the handler doesn't outlast the scope it calls.
    _ticked = _scene.Stage().Ticked.Connect([this] { _scope.Tick(); });
    _scope.Start();
}

void GameScene::Install(Engine::ContainerBuilder& builder)
{
    // These views exist already as part of the scene, so they are registered as instances and not
    // created. The template has to contain each view that is looked up this way.
    builder.Instance(_scene.GetInTree<SwitcherGridView>());
    builder.Instance(_scene.GetInTree<ScreenShake>());
    builder.Instance(_scene.GetInTree<SwitcherInGameBoosterView>());
    builder.Instance(_scene.GetInTree<AboveInterface>());
    builder.Instance(_scene.GetInTree<Shared::AboveDimmer>());
    builder.Instance(_scene.GetInTree<GameScreenView>());
    InstallLevelTutorials(builder, _scene);
    builder.Instance(_scene.GetInTree<Shared::CanvasEffectPlayer>());
    builder.Instance(_scene.GetInTree<PetBoardView>());
    builder.Single<GridItemViewFactory>();
    builder.Single<PetViewFactory>();
    // Needs a factory of its own because it takes a new child object of the scene, which is no
    // service. That child goes when the scene is destroyed.
    builder.Single<VfxFactory>(
        [this](Engine::Scope& scope) {
            return std::make_unique<VfxFactory>(scope.Get<Engine::Assets>(), _scene.AddChild("Idle effects"));
        });
    builder.Single<RippleController>();
    builder.Single<TileHighlighter>();
    builder.Single<CoinSwitcherSpawnHandle>(
        [](Engine::Scope& scope)
        {
            auto& hud = scope.Get<GameScreenView>();
            // The two targets are functions, not positions, so the place in the interface is asked
            // for when it is needed and stays right after the layout has changed.
            return std::make_unique<CoinSwitcherSpawnHandle>(
                scope.Get<SwitcherGridView>(), scope.Get<VfxFactory>(),
                scope.Get<Shared::CanvasEffectPlayer>(), scope.Get<Shared::UISpriteLookup>(),
                scope.Get<CoinRewardCalculator>(), scope.Get<Audio::IAudioService>(),
                scope.Get<AboveInterface>(), scope.Get<Core::ApplicationStart>(),
                CoinSwitcherSpawnHandle::Targets{[&hud](Switcher::GridItemType type)
                                                 { return hud.GetTargetPos(type); },
                                                 [&hud] { return hud.GetTargetPos(); }});
        });
    builder.Single<SharedViewContainer>(
        [](Engine::Scope& scope)
        {
            // The fields are filled by position, so this list must keep the order in which
            // SharedViewContainer declares them.
            return std::make_unique<SharedViewContainer>(SharedViewContainer{
                scope.Get<SwitcherGridView>(), scope.Get<SwitcherGameSettings>(),
                scope.Get<Shared::WorldToGameContext>(), scope.Get<VfxFactory>(),
                scope.Get<RippleController>(), scope.Get<TileHighlighter>(), scope.Get<ScreenShake>(),
                scope.Get<Audio::IAudioService>(), scope.Get<Core::VorskHaptics>(),
                scope.Get<SwitcherInGameBoosterView>(), scope.Get<Core::RandomSource>()});
        });
    builder.Instance(_scene.GetInTree<BoosterStreakAnim>());
    builder.Single<CoinRewardCalculator>();
    builder.Single<LoadedLevelContainer>();
    // Whoever asks for the interface gets the handle that does nothing and whose HasCheated is
    // false.
    builder.Single<NoSwitcherCheatHandle>().As<ISwitcherCheatHandle>();
    builder.Single<SwitcherGameController>();
    builder.Single<CousinCurrencyHandle>();
    builder.Single<GoalsAndMoves>();
}

SwitcherGameController& GameScene::Controller()
{
    // Comes from this scene's own scope, so the reference must not be kept beyond the GameScene.
    return _scope.Get<SwitcherGameController>();
}

} // namespace Vorsk::Game
