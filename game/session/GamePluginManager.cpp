#include "game/session/GamePluginManager.h"

#include "engine/base/Errors.h"

namespace Vorsk::Game
{

IGamePlugin& GamePluginManager::GetPlugin(Shared::Online::EventId key) const
{
    const auto found = _gamePlugins.find(key);
    if (found == _gamePlugins.end())
        throw Engine::KeyNotFoundError("There is no plugin for this event.");
    return *found->second;
}

Engine::Task<> GamePluginManager::OnGameSessionStart()
{
    for (const auto& [key, plugin] : _gamePlugins)
        co_await plugin->OnGameSessionStart();
}

Engine::Task<> GamePluginManager::OnGamePostStart()
{
    for (const auto& [key, plugin] : _gamePlugins)
        co_await plugin->OnGamePostStart();
}

Engine::Task<> GamePluginManager::OnGamePreWon()
{
    for (const auto& [key, plugin] : _gamePlugins)
        co_await plugin->OnGamePreWon();
}

Engine::Task<> GamePluginManager::OnGameQuitToWorld(bool fromButton)
{
    for (const auto& [key, plugin] : _gamePlugins)
        co_await plugin->OnGameQuitToWorld(fromButton);
}

} // namespace Vorsk::Game
