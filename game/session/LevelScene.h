#pragma once

#include "game/GameScene.h"
#include "scenes/SceneLoader.h"

namespace Vorsk::Shared
{

// The player's next level. It ends by opening another scene.
class LevelScene final : public IScene
{
public:
    // Together with what live events add to it.
    LevelScene(Engine::Scope& app, const Game::GameScene::Installer& installEvents);

    void Start() override;

    Game::GameScene& Game() { return _game; }

private:
    Engine::Task<> PlayAsync();
    Engine::Task<> OpenAsync();
    // The server has told on the way here that the player has won it on another device. The next one may be
    // about a pet, which home finds.
    Engine::Task<> LeavePassedLevelAsync();
    // From a level that breaks: a file may read well and describe a board that nobody can build.
    Engine::Task<> LeaveBrokenLevelAsync();

    Engine::Scope& _app;
    Game::GameScene _game;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
