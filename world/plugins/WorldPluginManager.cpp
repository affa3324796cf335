#include "world/plugins/WorldPluginManager.h"

#include <cstddef>

namespace Vorsk::World
{

// By index, since an entry that is added moves the others.
template <class Hook>
Engine::Task<> WorldPluginManager::ForEachAsync(Hook hook)
{
    for (std::size_t index = 0; index < _worldPlugins.size(); ++index)
        co_await hook(*_worldPlugins.begin()[static_cast<std::ptrdiff_t>(index)].second);
}

Engine::Task<> WorldPluginManager::OnUpdate(const Shared::GameToWorldContext& gameToWorldContext)
{
    return ForEachAsync([&](IWorldPlugin& plugin) { return plugin.OnUpdateAsync(gameToWorldContext); });
}

Engine::Task<> WorldPluginManager::OnEventHandout(const Shared::GameToWorldContext& gameToWorldContext,
                                                  Engine::Completion<>& skip)
{
    return ForEachAsync([&](IWorldPlugin& plugin)
                        { return plugin.OnEventHandout(gameToWorldContext, skip); });
}

Engine::Task<> WorldPluginManager::OnPostEventHandout(const Shared::GameToWorldContext& context)
{
    return ForEachAsync([&](IWorldPlugin& plugin) { return plugin.OnPostEventHandout(context); });
}

} // namespace Vorsk::World
