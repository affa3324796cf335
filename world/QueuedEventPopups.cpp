/*
 * Takes event popups out of the queue of actions and opens them one at a time. Tick holds back
 * until Begin was called, no earlier popup task runs, no input is locked and home is free.
 * OpenNextAsync then removes the actions of one event, saves, runs their callbacks, and opens the
 * popup or takes the result.
 */
#include "world/QueuedEventPopups.h"

#include "online/QueuedActionService.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/plugins/EventManager.h"
#include "world/plugins/ShowGround.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/yard/HomeScreenView.h"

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
        std::ranges::any_of(_queue.QueuedActions(), OpensPopup) && _home.IsFree())
        _tasks.Start(OpenNextAsync());
}

// Whatever else waits opens when this one is closed. An event that is named twice opens once.
Engine::Task<> QueuedEventPopups::OpenNextAsync()
{
    std::vector<QueuedAction>& actions = _queue.QueuedActions();
    // Relies on Tick having just found a waiting popup, since the end of the queue must not be
    // dereferenced.
    const EventId event = std::ranges::find_if(actions, OpensPopup)->OpenEventPopup;
    std::vector<std::function<void()>> callbacks;
    std::erase_if(actions,
                  [&](const QueuedAction& action)
                  {
                      if (action.OpenEventPopup != event)
                          return false;
                      // Only copied here and called after the erase: a callback that adds to the
                      // queue would change the vector while erase_if walks it.
                      if (action.OnSuccessfullyComplete)
                          callbacks.push_back(action.OnSuccessfullyComplete);
                      return true;
                  });
    // Saved before the popup opens, so the stored queue no longer names it if the game closes
    // meanwhile.
    _queue.Save();
    for (const std::function<void()>& callback : callbacks)
        callback();
    if (_plugins.ContainsPlugin(event))
        co_await _plugins.GetPlugin(event).OpenModal();
    else if (_plugins.IsComplete())
        co_await TakeUnlistedAsync(event);
}

// Nobody shows its end any more, so the player gets what it has brought without his "Claim".
Engine::Task<> QueuedEventPopups::TakeUnlistedAsync(EventId event)
{
    if (co_await _events.TakeResultAsync(event) && event == EventId::EndOfContent)
        co_await _show.ClearAsync();
}

} // namespace Vorsk::World
