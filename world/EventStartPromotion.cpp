/*
 * Picks one event whose announcement the player has not seen and shows its start view. Events are
 * tried in order of their id, and those seen, finished or still locked are passed over. The first
 * that has a view and still has a state ends the search.
 */
#include "world/EventStartPromotion.h"

#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/EventStartView.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IUserProfileManager.h"

#include <algorithm>
#include <vector>

namespace Vorsk::World
{

using Shared::EventParticipation;

// An event that opens with this very level has its own show.
Engine::Task<> EventStartPromotion::PromoteAsync()
{
    std::vector<EventParticipation> events = _events.GetParticipation();
    std::ranges::sort(events, {}, &EventParticipation::WorldEventId);
    for (const EventParticipation& event : events)
    {
        if (event.SeenPopup || event.Finished ||
            !_features.HasUnlocked(Shared::ToFeatureId(event.WorldEventId), true))
            continue;
        Shared::EventStartView* start = co_await _popups.QueryEventStartView(event.WorldEventId);
        if (!start || !_events.GetWorldEventState(event.WorldEventId)) // it has ended meanwhile
            continue;
        // Marked before the show, so that a show that is cut short still counts as seen.
        _events.SeenPopup(event.WorldEventId);
        co_return co_await start->Show(_profiles.PlayerUserProfile());
    }
}

} // namespace Vorsk::World
