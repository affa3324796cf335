#include "app/LevelAfterLevel.h"

#include "app/Root.h"
#include "economy/ICurrencyInventory.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Application.h"
#include "events/CollectionManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/LevelContextConfigurator.h"
#include "scenes/loading/LoadingScreen.h"

#include <memory>

namespace Vorsk::Shared
{

void LevelAfterLevel::PutInPlaceOfWorld(Root& root, int level)
{
    root.Scenes().Add("World", [](Engine::Scope& app) { return std::make_unique<LevelAfterLevel>(app); });
    root.Services().Get<ILevelProgressionManager>().SetCurrentLevel(level);
    root.Services().Get<ICurrencyInventory>().Seed();
}

void LevelAfterLevel::Start()
{
    _app.Get<CollectionManager>().DepositPostGame({});
    if (_app.Get<ILevelProgressionManager>().HasNextLevel())
        _tasks.Start(OpenAsync());
    else
        _app.Get<Engine::IApplication>().Quit();
}

Engine::Task<> LevelAfterLevel::OpenAsync()
{
    co_await _app.Get<LoadingScreen>().FadeInAsync(0);
    const auto context = std::make_shared<WorldToGameContext>();
    co_await _app.Get<LevelContextConfigurator>().Config(*context);
    co_await _app.Get<SceneLoader>().LoadGameAsync(context);
}

} // namespace Vorsk::Shared
