#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"
#include "online/EventId.h"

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

class EventManager;
class HomeScreenView;
class ShowGround;
class WorldPluginManager;

// Opens the popups of events that wait for a quiet moment at home, one after the other.
class QueuedEventPopups final : public Engine::ITickable
{
public:
    QueuedEventPopups(Shared::Online::QueuedActionService& queue, WorldPluginManager& plugins,
                      const Shared::WorldInputToggler& input, const HomeScreenView& home,
                      EventManager& events, ShowGround& show)
        : _queue(queue)
        , _plugins(plugins)
        , _input(input)
        , _home(home)
        , _events(events)
        , _show(show)
    {
    }

    // Home has shown all that it shows by itself.
    void Begin() { _hasBegun = true; }
    bool HasBegun() const { return _hasBegun; }
    // Also while the server still tells what the popup will show.
    bool IsOpening() const { return !_tasks.IsEmpty(); }
    void Tick() override;

private:
    Engine::Task<> OpenNextAsync();
    Engine::Task<> TakeUnlistedAsync(Shared::Online::EventId event);

    Shared::Online::QueuedActionService& _queue;
    WorldPluginManager& _plugins;
    const Shared::WorldInputToggler& _input;
    const HomeScreenView& _home;
    EventManager& _events;
    ShowGround& _show;
    bool _hasBegun = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
