#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "scenes/ISceneLoader.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{

// What has the screen to itself. It sleeps until it starts, and ends with this object, as do its services.
class IScene
{
public:
    virtual ~IScene() = default;
    virtual void Start() = 0;
};

// Puts one scene in the place of the other. The next one is built in the frame before the present one goes:
// no frame does both, and when it fails, the caller gets the error and its own scene is still there.
class SceneLoader final : public ISceneLoader
{
public:
    using Maker = std::function<std::unique_ptr<IScene>(Engine::Scope& app)>;

    explicit SceneLoader(Engine::Scope& app);
    ~SceneLoader() override;

    // Names one of the scenes below.
    void Add(std::string name, Maker make) { _makers[std::move(name)] = std::move(make); }
    // From now on the scene has these among its own services.
    void Extend(const std::string& name, Engine::Installer services);

    Engine::Task<> LoadSceneAsync(std::string name);
    // "Game" and "World", whose services find the context.
    Engine::Task<> LoadGameAsync(std::shared_ptr<WorldToGameContext> context) override;
    Engine::Task<> LoadWorldAsync(std::shared_ptr<GameToWorldContext> context) override;

    // The scene that is shown, and its name.
    IScene* Scene() const { return _scene.get(); }
    const std::string& Name() const { return _name; }
    const Engine::Event<>& Started() const { return _started; }

private:
    template <class Context>
    Engine::Task<> LoadAsync(std::string name, std::shared_ptr<Context> context);
    Engine::Task<> ReplaceAsync(std::string name, Engine::Installer install, std::shared_ptr<void> context);

    Engine::Scope& _app;
    Engine::Stage& _stage;
    std::map<std::string, Maker> _makers;
    std::string _name;
    std::shared_ptr<void> _context; // the scene refers to it
    std::unique_ptr<IScene> _scene;
    Engine::Event<> _started;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
