#include "world/QueuedEventPopups.h"

#include "online/QueuedActionService.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/screens/MetaNavigationController.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace Vorsk::World
{

using Shared::Online::EventId;
using Shared::Online::QueuedAction;

namespace
{

bool OpensPopup(const QueuedAction& action)
{
    return action.OpenEventPopup != EventId::None;
}

} // namespace

void QueuedEventPopups::Tick()
{
    if (_hasBegun && _tasks.IsEmpty() && !_input.IsAnythingLocked() &&
        _navigation.CurrentScreenId() == World::MetaScreenId::Home &&
        std::ranges::any_of(_queue.QueuedActions(), OpensPopup))
        _tasks.Start(OpenAllAsync());
}

// All are answered before the first one opens, and an event that is named twice opens once.
Engine::Task<> QueuedEventPopups::OpenAllAsync()
{
    std::vector<EventId> events;
    std::vector<std::function<void()>> callbacks;
    std::erase_if(_queue.QueuedActions(),
                  [&](QueuedAction& action)
                  {
                      if (!OpensPopup(action))
                          return false;
                      if (std::ranges::find(events, action.OpenEventPopup) == events.end())
                          events.push_back(action.OpenEventPopup);
                      if (action.OnSuccessfullyComplete)
                          callbacks.push_back(action.OnSuccessfullyComplete);
                      return true;
                  });
    _queue.Save();
    for (const std::function<void()>& callback : callbacks)
        callback();
    for (const EventId event : events)
        if (_plugins.ContainsPlugin(event))
            co_await _plugins.GetPlugin(event).OpenModal();
}

} // namespace Vorsk::World
