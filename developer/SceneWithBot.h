#pragma once

#include "engine/base/Container.h"
#include "scenes/SceneLoader.h"

#include <functional>
#include <memory>
#include <utility>

namespace Vorsk::Developer
{

// A scene of the game with a bot in it, which finds its collaborators among the services of the scene.
template <class Bot>
class SceneWithBot final : public Shared::IScene
{
public:
    SceneWithBot(std::unique_ptr<Shared::IScene> scene, Engine::Scope& services,
                 const Engine::Installer& install, std::function<void(Bot&)> start)
        : _scene(std::move(scene))
        , _services(
              [&](Engine::ContainerBuilder& builder)
              {
                  install(builder);
                  builder.Single<typename Bot::Parties>();
                  builder.Single<Bot>();
              },
              &services)
        , _start(std::move(start))
    {
    }

    void Start() override
    {
        _scene->Start();
        _start(_services.Get<Bot>());
    }

private:
    const std::unique_ptr<Shared::IScene> _scene;
    Engine::Scope _services;
    const std::function<void(Bot&)> _start;
};

} // namespace Vorsk::Developer
