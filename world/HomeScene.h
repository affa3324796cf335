#pragma once

#include "engine/base/Container.h"
#include "scenes/SceneLoader.h"
#include "world/HomePet.h"

#include <array>

namespace Engine
{
class Object;
}

namespace Vorsk::Switcher
{
struct LevelConfigData;
}

namespace Vorsk::Shared
{

class HomeView;

// Where the player rests between levels. The world with its pets will take its place.
class HomeScene final : public IScene
{
public:
    explicit HomeScene(Engine::Scope& app);
    ~HomeScene() override;

    void Start() override;

private:
    Engine::Task<> ShowNextLevelAsync();
    void DressPlayButton(const Switcher::LevelConfigData& level);
    void ShowMultiplier();
    void ShowWhatIsOwned();
    Engine::Task<> ArriveAsync();
    Engine::Task<> MakeAvatarAsync();
    Engine::Task<> GrowLivesAsync();
    Engine::Task<> PlayMusicAsync();
    Engine::Task<> PlayLevelAsync();

    Engine::Scope& _app;
    Engine::Object& _home;
    HomeView& _view;
    Engine::Scope _services;
    HomePet _pet;
    bool _comesFromLevel = false;
    std::array<Engine::Connection, 6> _connections;
    Engine::TaskScope _tasks;
    Engine::TaskScope _play; // one way into a level at a time
};

} // namespace Vorsk::Shared
