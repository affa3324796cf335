#pragma once

#include "app/SceneLoader.h"
#include "economy/CoinRewardCalculator.h"
#include "game/GameScene.h"
#include "switcher/board/LevelData.h"

#include <cstdint>

namespace Vorsk::Shared
{

struct GameToWorldContext;

// The player's next level. Home gets to know how it went.
class LevelScene final : public IScene
{
public:
    explicit LevelScene(Engine::Scope& app);

    void Start() override { _tasks.Start(PlayAsync()); }

    Game::GameScene& Game() { return _game; }

private:
    Engine::Task<> PlayAsync();
    // False when the level breaks: a file may read well and describe a board that nobody can build.
    Engine::Task<bool> TryPlayAsync(Switcher::LevelData level);
    void Win(std::int32_t movesLeft);
    void ReturnLife();

    Engine::Scope& _app;
    Game::GameScene _game;
    std::shared_ptr<GameToWorldContext> _result;
    Game::CoinRewardCalculator _rewards;
    Engine::Connection _won;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
