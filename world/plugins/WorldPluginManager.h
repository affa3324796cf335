#pragma once

#include "engine/base/OrderedMap.h"
#include "online/EventId.h"
#include "world/plugins/IWorldPlugin.h"

namespace Vorsk::World
{

// The live events of the home screen, in the order in which they came. Each hook reaches one after the other,
// also those that come meanwhile; an error ends it.
class WorldPluginManager
{
public:
    // In the place of an earlier one for the same event.
    void RegisterPlugin(Shared::Online::EventId key, IWorldPlugin& plugin) { _worldPlugins[key] = &plugin; }
    bool ContainsPlugin(Shared::Online::EventId key) const { return _worldPlugins.contains(key); }
    // Throws a KeyNotFoundError without one.
    IWorldPlugin& GetPlugin(Shared::Online::EventId key) const { return *_worldPlugins.at(key); }

    Engine::Task<> OnUpdate(const Shared::GameToWorldContext& gameToWorldContext);
    Engine::Task<> OnEventHandout(const Shared::GameToWorldContext& gameToWorldContext,
                                  Engine::Completion<>& skip);
    Engine::Task<> OnPostEventHandout(const Shared::GameToWorldContext& context);

private:
    template <class Hook>
    Engine::Task<> ForEachAsync(Hook hook);

    Engine::OrderedMap<Shared::Online::EventId, IWorldPlugin*> _worldPlugins;
};

} // namespace Vorsk::World
