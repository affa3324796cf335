#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "scenes/SceneLoader.h"

namespace Engine
{
class Object;
}

namespace Vorsk::World
{

// The player's home between the levels: a garden, and the pages beside it.
class WorldScene final : public Shared::IScene
{
public:
    explicit WorldScene(Engine::Scope& app);
    ~WorldScene() override;

    void Start() override;

    Engine::Scope& Services() { return _services; }
    Engine::Object& Root() { return _world; }

private:
    Engine::Object& _world;
    Engine::Scope _services;
    Engine::Connection _ticked;
};

} // namespace Vorsk::World
