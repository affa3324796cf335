#include "game/GameScene.h"

#include "core/AudioService.h"
#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "engine/stage/Stage.h"
#include "game/LevelLine.h"
#include "game/SwitcherGameController.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/GridItemViewFactory.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGameSettings.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/TileHighlighter.h"
#include "game/views/VfxFactory.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <optional>

namespace Vorsk::Game
{

GameScene::GameScene(Engine::Scope& app)
    : _scene(
          app.Get<Engine::Stage>().Build(app.Get<Engine::Assets>().Get<Engine::Template>("game/Game")->Root(),
                                         app.Get<Engine::Stage>().Root()))
    , _scope([this](Engine::ContainerBuilder& builder) { Install(builder); }, &app)
{
    _scene.SetServices(_scope);
    _scene.Stage().Wake(_scene);
}

GameScene::~GameScene()
{
    _scene.Destroy();
}

void GameScene::Install(Engine::ContainerBuilder& builder)
{
    builder.Instance(*_scene.FindInTree<SwitcherGridView>());
    builder.Instance(*_scene.FindInTree<ScreenShake>());
    builder.Single<GridItemViewFactory>();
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
                scope.Get<SwitcherGridView>(), scope.Get<Core::RandomSource>(), [this](Switcher::GridItemType)
                { return _scene.FindInTree<LevelLine>()->Goals->Owner().WorldPosition(); });
        });
    builder.Single<SharedViewContainer>(
        [](Engine::Scope& scope)
        {
            return std::make_unique<SharedViewContainer>(SharedViewContainer{
                scope.Get<SwitcherGridView>(), scope.Get<SwitcherGameSettings>(), scope.Get<VfxFactory>(),
                scope.Get<RippleController>(), scope.Get<TileHighlighter>(), scope.Get<ScreenShake>(),
                scope.Get<Audio::IAudioService>(), scope.Get<Core::VorskHaptics>(),
                scope.Get<CoinSwitcherSpawnHandle>(), scope.Get<Core::RandomSource>()});
        });
    builder.Single<SwitcherGameController>();
}

SwitcherGameController& GameScene::Controller()
{
    return _scope.Get<SwitcherGameController>();
}

Engine::Task<bool> GameScene::PlayAsync(Switcher::LevelData level)
{
    SwitcherGameController& controller = Controller();
    auto start = controller.StartAsync(std::move(level));
    co_await std::move(start);

    auto& line = *_scene.FindInTree<LevelLine>();
    line.Follow(controller.Level());
    std::optional<bool> isWon;
    const Engine::Connection won =
        controller.Simulation().LevelCompletedPost.Connect([&isWon] { isWon = true; });
    const Engine::Connection lost = controller.Simulation().LevelFailed.Connect([&isWon] { isWon = false; });
    controller.MakeSwitcherActive();

    Engine::Stage& stage = _scene.Stage();
    auto end = stage.Clock.WaitUntilAsync([&isWon] { return isWon.has_value(); });
    co_await std::move(end);
    line.ShowResult(*isWon);
    auto touch = stage.Clock.WaitUntilAsync([&stage] { return stage.Input.WentDown(); });
    co_await std::move(touch);
    co_return *isWon;
}

} // namespace Vorsk::Game
