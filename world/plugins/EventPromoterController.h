#pragma once

#include "core/storage/Storage.h"
#include "events/EventPromotedData.h"

#include <vector>

namespace Vorsk::Shared::Online
{
class QueuedActionService;
}

namespace Vorsk::World
{

// Makes an event that has begun open its popup once, when the player comes home from a won level.
class EventPromoterController
{
public:
    EventPromoterController(Shared::IMutableStorage<std::vector<Shared::EventPromotedData>>& storage,
                            Shared::Online::QueuedActionService& actions);

    void QueueEventPromotion(Shared::Online::EventId eventId) { _waiting.push_back(eventId); }
    bool HasBeenPromoted(Shared::Online::EventId eventId) const;
    // For its next round.
    void ResetPromoted(Shared::Online::EventId eventId) { SetPromoted(_storage, eventId, false); }

    // The first of those that wait; the others wait for another visit. False when something else is about to
    // open.
    bool ExecutePromoteFirstEvent();

private:
    using Storage = Shared::IMutableStorage<std::vector<Shared::EventPromotedData>>;

    static void SetPromoted(Storage& storage, Shared::Online::EventId eventId, bool isPromoted);

    Storage& _storage;
    Shared::Online::QueuedActionService& _actions;
    std::vector<Shared::Online::EventId> _waiting;
};

} // namespace Vorsk::World
