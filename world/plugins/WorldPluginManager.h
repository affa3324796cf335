#pragma once

#include "engine/base/OrderedMap.h"
#include "online/EventId.h"
#include "world/plugins/IWorldPlugin.h"

#include <cstddef>

namespace Vorsk::World
{

// The live events of the home screen, in the order in which they came. Each hook reaches one after the other,
// also those that come meanwhile; an error ends it. Who comes after the hand-out is told that it is over.
class WorldPluginManager
{
public:
    // In the place of an earlier one for the same event.
    void RegisterPlugin(Shared::Online::EventId key, IWorldPlugin& plugin) { _worldPlugins[key] = &plugin; }
    bool ContainsPlugin(Shared::Online::EventId key) const { return _worldPlugins.contains(key); }
    // All that the server lists for this visit have come.
    bool IsComplete() const { return _isComplete; }
    // Throws a KeyNotFoundError without one.
    IWorldPlugin& GetPlugin(Shared::Online::EventId key) const { return *_worldPlugins.at(key); }

    // Once more for those that come later than home.
    Engine::Task<> OnUpdate(const Shared::GameToWorldContext& gameToWorldContext);
    Engine::Task<> OnEventHandout(const Shared::GameToWorldContext& gameToWorldContext,
                                  Engine::Completion<>& skip);
    Engine::Task<> OnPostEventHandout(const Shared::GameToWorldContext& context);

private:
    IWorldPlugin& PluginAt(std::size_t index) const;
    template <class Hook>
    Engine::Task<> ForEachAsync(Hook hook);

    Engine::OrderedMap<Shared::Online::EventId, IWorldPlugin*> _worldPlugins;
    std::size_t _updated = 0;
    std::size_t _told = 0; // that the hand-out is over
    bool _isOpen = false;  // all have been told
    bool _isComplete = false;
};

} // namespace Vorsk::World
