#pragma once

#include "engine/base/OrderedMap.h"
#include "game/session/IGamePlugin.h"
#include "online/EventId.h"

namespace Vorsk::Game
{

// The live events of this level, in the order in which they came. Each hook reaches one after the other; an
// error ends it.
class GamePluginManager
{
public:
    // In the place of an earlier one for the same event.
    void RegisterPlugin(Shared::Online::EventId key, IGamePlugin& plugin) { _gamePlugins[key] = &plugin; }
    bool ContainsPlugin(Shared::Online::EventId key) const { return _gamePlugins.contains(key); }
    // Throws a KeyNotFoundError without one.
    IGamePlugin& GetPlugin(Shared::Online::EventId key) const;

    Engine::Task<> OnGameSessionStart();
    Engine::Task<> OnGamePostStart();
    Engine::Task<> OnGamePreWon();
    Engine::Task<> OnGameQuitToWorld(bool fromButton);

private:
    Engine::OrderedMap<Shared::Online::EventId, IGamePlugin*> _gamePlugins;
};

} // namespace Vorsk::Game
