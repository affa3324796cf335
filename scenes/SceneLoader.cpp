#include "scenes/SceneLoader.h"

#include "economy/GameToWorldContext.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"

#include <utility>

namespace Vorsk::Shared
{

SceneLoader::SceneLoader(Engine::Scope& app)
    : _app(app)
    , _stage(app.Get<Engine::Stage>())
{
}

SceneLoader::~SceneLoader() = default;

void SceneLoader::Extend(const std::string& name, Engine::Installer services)
{
    Maker& maker = _makers.at(name);
    maker = [make = std::move(maker), services = std::move(services)](Engine::Scope& app)
    {
        const Engine::Connection installed = app.QueueInstaller(services);
        return make(app);
    };
}

Engine::Task<> SceneLoader::LoadSceneAsync(std::string name)
{
    if (name == "Game")
        return LoadGameAsync(nullptr);
    if (name == "World")
        return LoadWorldAsync(nullptr);
    return _tasks.Run(ReplaceAsync(
        std::move(name), [](Engine::ContainerBuilder&) {}, nullptr));
}

Engine::Task<> SceneLoader::LoadGameAsync(std::shared_ptr<WorldToGameContext> context)
{
    return LoadAsync("Game", std::move(context));
}

Engine::Task<> SceneLoader::LoadWorldAsync(std::shared_ptr<GameToWorldContext> context)
{
    return LoadAsync("World", std::move(context));
}

template <class Context>
Engine::Task<> SceneLoader::LoadAsync(std::string name, std::shared_ptr<Context> context)
{
    if (!context)
        context = std::make_shared<Context>();
    const auto install = [context](Engine::ContainerBuilder& builder) { builder.Instance(*context); };
    return _tasks.Run(ReplaceAsync(std::move(name), install, context));
}

Engine::Task<> SceneLoader::ReplaceAsync(std::string name, Engine::Installer install,
                                         std::shared_ptr<void> context)
{
    std::unique_ptr<IScene> next;
    {
        const Engine::Connection queued = _app.QueueInstaller(install);
        next = _makers.at(name)(_app);
    }
    // That has filled this frame, and the caller may be a handler of the scene that goes.
    const std::uint64_t built = _stage.RealClock.Frame();
    co_await _stage.RealClock.WaitUntilAsync([&] { return _stage.RealClock.Frame() > built; });
    _scene = std::move(next); // the old one goes before the context that it refers to
    _context = std::move(context);
    _name = std::move(name);
    _scene->Start();
    _started.Raise();
}

} // namespace Vorsk::Shared
