#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Shared
{
class WorldInputToggler;

namespace Online
{
class QueuedActionService;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class WorldPluginManager;

// Opens the popups of events that wait for a quiet moment at home, one after the other.
class QueuedEventPopups final : public Engine::ITickable
{
public:
    QueuedEventPopups(Shared::Online::QueuedActionService& queue, WorldPluginManager& plugins,
                      const Shared::WorldInputToggler& input, const HomeScreenView& home)
        : _queue(queue)
        , _plugins(plugins)
        , _input(input)
        , _home(home)
    {
    }

    // Home has shown all that it shows by itself.
    void Begin() { _hasBegun = true; }
    bool HasBegun() const { return _hasBegun; }
    void Tick() override;

private:
    Engine::Task<> OpenNextAsync();

    Shared::Online::QueuedActionService& _queue;
    WorldPluginManager& _plugins;
    const Shared::WorldInputToggler& _input;
    const HomeScreenView& _home;
    bool _hasBegun = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
