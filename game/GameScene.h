#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <functional>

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
    // Adds services, and objects to the scene.
    using Installer = std::function<void(Engine::ContainerBuilder&, Engine::Object& scene)>;

    // The parent scope knows the stage, the assets, the settings, sound, haptics and chance.
    explicit GameScene(Engine::Scope& app, const Installer& install = {});
    ~GameScene();
    GameScene(const GameScene&) = delete;
    GameScene& operator=(const GameScene&) = delete;

    // Shows a level and lets the player play it. Answers whether it was won, once the player has seen that
    // and touches the screen.
    Engine::Task<bool> PlayAsync(Switcher::LevelData level);

    SwitcherGameController& Controller();
    Engine::Scope& Services() { return _scope; }
    Engine::Object& Root() { return _scene; }

    // All goals are reached, with these moves left. The player sees it a little later.
    Engine::Event<int> Won;

private:
    void Install(Engine::ContainerBuilder& builder);
    LevelLine& Line();
    GameScreenView& Hud();
    GameThemeManager& Theme();
    void ShowLevel();
    Engine::Task<bool> PlayToItsEndAsync(SwitcherGameController& controller);
    Engine::Task<> TellOfWinAsync(int movesLeft);
    Engine::Task<> CelebrateAsync();
    Engine::Task<> SendSparkAsync(Switcher::GridCoordinate cell);

    Engine::Object& _scene;
    Engine::Scope _scope;
    Audio::IAudioService& _audio;
    Engine::Connection _ticked;
};

} // namespace Vorsk::Game
