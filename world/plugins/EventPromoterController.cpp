#include "world/plugins/EventPromoterController.h"

#include "online/QueuedActionService.h"

#include <algorithm>
#include <utility>

namespace Vorsk::World
{

using Shared::EventPromotedData;
using Shared::Online::EventId;

EventPromoterController::EventPromoterController(Storage& storage,
                                                 Shared::Online::QueuedActionService& actions)
    : _storage(storage)
    , _actions(actions)
{
    LoadOrReset(_storage);
}

bool EventPromoterController::HasBeenPromoted(EventId eventId) const
{
    return std::ranges::any_of(_storage.Data(), [eventId](const EventPromotedData& event)
                               { return event.EventId == eventId && event.HasBeenPromoted; });
}

void EventPromoterController::SetPromoted(Storage& storage, EventId eventId, bool isPromoted)
{
    std::vector<EventPromotedData>& events = storage.Data();
    const auto found = std::ranges::find(events, eventId, &EventPromotedData::EventId);
    if (found == events.end())
        events.push_back({eventId, isPromoted});
    else
        found->HasBeenPromoted = isPromoted;
    storage.Save();
}

bool EventPromoterController::ExecutePromoteFirstEvent()
{
    if (!_actions.QueuedActions().empty() || _waiting.empty())
        return false;
    const EventId first = std::exchange(_waiting, {}).front();
    // It may open when the player comes home the next time, after this object is gone.
    _actions.Add({.OpenEventPopup = first, .OnSuccessfullyComplete = [&storage = _storage, first] {
                      SetPromoted(storage, first, true);
                  }});
    return true;
}

} // namespace Vorsk::World
