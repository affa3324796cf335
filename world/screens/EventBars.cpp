/*
 * Decides which event bars are shown at home and fills them with the state before the gain that
 * CollectionManager still holds. InitEventData goes through the events in which the player takes
 * part, ShowEventIconOnFeatureUnlock handles the one event behind an unlocked feature. Both pass
 * over an event that has no bar or isn't known.
 */
#include "world/screens/EventBars.h"

#include "engine/base/Guard.h"
#include "events/CollectEvents.h"
#include "events/CollectionManager.h"
#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "levels/FeatureUnlockManager.h"
#include "world/screens/WorldUIController.h"

#include <algorithm>

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::Online::EventId;

void EventBars::InitEventData(bool delayOneLevel)
{
    for (const Shared::EventParticipation& participation : _events.GetParticipation())
        Engine::Guard([&] { InitBar(participation, delayOneLevel); });
}

void EventBars::InitBar(const Shared::EventParticipation& participation, bool delayOneLevel)
{
    const EventId id = participation.WorldEventId;
    Shared::EventBarView* bar = _views.QueryEventView(id);
    const auto event = _events.GetWorldEvent(id);
    if (!bar || !event)
        return;
    // With delayOneLevel a feature that the last level has opened still counts as locked here;
    // ShowEventIconOnFeatureUnlock can bring in its bar afterwards.
    if (!_features.HasUnlocked(Shared::ToFeatureId(id), delayOneLevel))
        return _tasks.Start(bar->Hide(false));
    const auto state = Shared::WorldEventState(participation, *event).Before(_collection.GainOf(id));
    bar->SetBarData(*event, state, true, false);
    // Judged by the state without the gain, so an event that only the gain has finished still
    // shows its bar. Nurture keeps its bar even when finished.
    const bool isOver = id != EventId::Nurture && state.Finished();
    _tasks.Start(isOver ? bar->Hide(false) : bar->Show(true));
}

void EventBars::ShowEventIconOnFeatureUnlock(FeatureId id)
{
    EventId event = Shared::ToWorldEventId(id);
    switch (event)
    {
    // Whoever takes part in EndOfContent gets no bar for Nurture.
    case EventId::Nurture:
        if (_events.IsParticipating(EventId::EndOfContent))
            return;
        break;
    case EventId::HatOfPossibility: // or the event that takes turns with it
    {
        // One feature stands for several collect events. The first of them that still runs
        // replaces the id, and the bar and state below are looked up with that.
        const auto running =
            std::ranges::find_if(Shared::CollectEvents(),
                                 [this](const Shared::CollectEvent& other) { return IsRunning(other.Id); });
        if (running == Shared::CollectEvents().end())
            return;
        event = running->Id;
        break;
    }
    case EventId::AgilityRace:
    case EventId::EnduranceRace:
        if (!_events.IsParticipating(event))
            return;
        break;
    // An unlock brings no bar for these.
    case EventId::BombBlast:
    case EventId::Duel:
    case EventId::EndOfContent:
    case EventId::DailyMissions:
    case EventId::PetPlaytime:
    case EventId::None:
        return;
    }
    Shared::EventBarView* bar = _views.QueryEventView(event);
    const auto known = _events.GetWorldEvent(event);
    const auto state = _events.GetWorldEventState(event);
    if (!bar || !known || !state)
        return;
    // What the level has brought that opens it flies there only now.
    bar->SetBarData(*known, state->Before(_collection.GainOf(event)), true, false);
    _tasks.Start(bar->Show(true));
}

// An event without a state doesn't run either.
bool EventBars::IsRunning(EventId event) const
{
    const auto state = _events.GetWorldEventState(event);
    return state && !state->Finished();
}

} // namespace Vorsk::World
