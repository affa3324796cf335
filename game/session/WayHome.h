#pragma once

#include "economy/GameToWorldContext.h"
#include "engine/base/Task.h"
#include "scenes/ISceneLoader.h"
#include "scenes/loading/LoadingScreen.h"

#include <memory>
#include <utility>

namespace Vorsk::Game
{

// Takes the player from a level back to the world, behind a cover.
class WayHome
{
public:
    WayHome(Shared::LoadingScreen& loadingScreen, Shared::ISceneLoader& sceneLoader)
        : _loadingScreen(loadingScreen)
        , _sceneLoader(sceneLoader)
    {
    }

    Engine::Task<> LoadWorldAsync(std::shared_ptr<Shared::GameToWorldContext> context)
    {
        co_await _loadingScreen.FadeInAsync(0.12f, 0);
        co_await _sceneLoader.LoadWorldAsync(std::move(context));
    }

private:
    Shared::LoadingScreen& _loadingScreen;
    Shared::ISceneLoader& _sceneLoader;
};

} // namespace Vorsk::Game
