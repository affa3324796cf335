#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"

#include <functional>

namespace Engine
{
class Object;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Game
{

class SwitcherGameController;

// The place of one level on the stage, with all services that only it needs. It sleeps until it starts, and
// ends with this object.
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

    void Start();

    SwitcherGameController& Controller();
    Engine::Scope& Services() { return _scope; }
    Engine::Object& Root() { return _scene; }

private:
    void Install(Engine::ContainerBuilder& builder);

    Engine::Object& _scene;
    Engine::Scope _scope;
    Audio::IAudioService& _audio;
    Engine::Connection _ticked;
};

} // namespace Vorsk::Game
