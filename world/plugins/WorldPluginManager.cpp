#include "world/plugins/WorldPluginManager.h"

#include <cstddef>

namespace Vorsk::World
{

IWorldPlugin& WorldPluginManager::PluginAt(std::size_t index) const
{
    return *_worldPlugins.begin()[static_cast<std::ptrdiff_t>(index)].second;
}

// By index, since an entry that is added moves the others.
template <class Hook>
Engine::Task<> WorldPluginManager::ForEachAsync(Hook hook)
{
    for (std::size_t index = 0; index < _worldPlugins.size(); ++index)
        co_await hook(PluginAt(index));
}

Engine::Task<> WorldPluginManager::OnUpdate(const Shared::GameToWorldContext& gameToWorldContext)
{
    _isComplete = true;
    while (_updated < _worldPlugins.size())
    {
        IWorldPlugin& next = PluginAt(_updated++);
        co_await next.OnUpdateAsync(gameToWorldContext);
    }
    if (_isOpen)
        co_await OnPostEventHandout(gameToWorldContext);
}

Engine::Task<> WorldPluginManager::OnEventHandout(const Shared::GameToWorldContext& gameToWorldContext,
                                                  Engine::Completion<>& skip)
{
    return ForEachAsync([&](IWorldPlugin& plugin)
                        { return plugin.OnEventHandout(gameToWorldContext, skip); });
}

Engine::Task<> WorldPluginManager::OnPostEventHandout(const Shared::GameToWorldContext& context)
{
    while (_told < _worldPlugins.size())
    {
        IWorldPlugin& next = PluginAt(_told++);
        co_await next.OnPostEventHandout(context);
    }
    _isOpen = true;
}

} // namespace Vorsk::World
