#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::World
{
class WorldPluginManager;
}

namespace Vorsk::Shared
{
class WorldInputToggler;

namespace Online
{
class QueuedActionService;
}

class MetaNavigationController;

// Opens the popups of events that wait for a quiet moment at home.
class QueuedEventPopups final : public Engine::ITickable
{
public:
    QueuedEventPopups(Online::QueuedActionService& queue, World::WorldPluginManager& plugins,
                      const WorldInputToggler& input, const MetaNavigationController& navigation)
        : _queue(queue)
        , _plugins(plugins)
        , _input(input)
        , _navigation(navigation)
    {
    }

    // Home has shown all that it shows by itself.
    void Begin() { _hasBegun = true; }
    void Tick() override;

private:
    Engine::Task<> OpenAllAsync();

    Online::QueuedActionService& _queue;
    World::WorldPluginManager& _plugins;
    const WorldInputToggler& _input;
    const MetaNavigationController& _navigation;
    bool _hasBegun = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
