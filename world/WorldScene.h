#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/stage/Object.h"
#include "scenes/SceneLoader.h"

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
    Engine::Object& Root() { return *_world; }

private:
    const Engine::Ref<Engine::Object> _world; // none when a part of it cannot wake
    Engine::Scope _services;
    Engine::Connection _ticked;
};

} // namespace Vorsk::World
