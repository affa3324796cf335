#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <vector>

namespace Engine
{
class Object;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Switcher
{
class SwitcherSimulation;
struct GridCoordinate;
struct LevelData;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class GameScreenView;
class GameThemeManager;
class LevelLine;
class SwitcherGameController;

// One level on the stage, with all services that only it needs. It ends with this object.
class GameScene
{
public:
    // The parent scope knows the stage, the assets, the settings, sound, haptics and chance.
    explicit GameScene(Engine::Scope& app);
    ~GameScene();
    GameScene(const GameScene&) = delete;
    GameScene& operator=(const GameScene&) = delete;

    // Shows a level and lets the player play it. Answers whether it was won, once the player has seen that
    // and touches the screen.
    Engine::Task<bool> PlayAsync(Switcher::LevelData level);

    SwitcherGameController& Controller();
    // Those that only this level has.
    Engine::Scope& Services() { return _scope; }

    // All goals are reached, with these moves left. The player sees it a little later.
    Engine::Event<int> Won;

private:
    void Install(Engine::ContainerBuilder& builder);
    LevelLine& Line();
    GameScreenView& Hud();
    GameThemeManager& Theme();
    void ShowLevel(Switcher::SwitcherSimulation& simulation);
    Engine::Task<bool> PlayToItsEndAsync(SwitcherGameController& controller);
    Engine::Task<> TellOfWinAsync(int movesLeft);
    Engine::Task<> CelebrateAsync();
    Engine::Task<> SendSparkAsync(Switcher::GridCoordinate cell);

    Engine::Object& _scene;
    Engine::Scope _scope;
    Audio::IAudioService& _audio;
    std::vector<Engine::Connection> _connections; // of the level
};

} // namespace Vorsk::Game
