#include "events/StartReminders.h"

#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"
#include "events/OnlineEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"

namespace Vorsk::Shared
{

using Core::NotificationScheduler;
using Online::EventId;

StartReminders::StartReminders(const OnlineEventManager& events, const IFeatureUnlockManager& features,
                               const ILevelProgressionManager& progression,
                               NotificationScheduler& notifications,
                               const Core::SharedEngineCallbacks& engine)
    : _events(events)
    , _features(features)
    , _progression(progression)
    , _notifications(notifications)
    , _focusLost(engine.OnFocusedLost.Connect([this] { Schedule(); }))
{
}

// The server offers them to everybody, and levels ask for them too.
void StartReminders::Schedule()
{
    const auto schedule = [this](EventId event, FeatureId feature,
                                 void (NotificationScheduler::*remind)(const Engine::DateTime&))
    {
        const auto start = _events.OpensAt(event);
        if (start && _features.HasUnlocked(feature, false) && _progression.HasNextLevel())
            (_notifications.*remind)(*start);
    };
    schedule(EventId::AgilityRace, FeatureId::AgilityRaceEvent,
             &NotificationScheduler::ScheduleAgilityRaceStart);
    schedule(EventId::EnduranceRace, FeatureId::EnduranceRaceEvent,
             &NotificationScheduler::ScheduleEnduranceRaceStart);
    schedule(EventId::Duel, FeatureId::DuelEvent, &NotificationScheduler::ScheduleDuelRaceStart);
}

} // namespace Vorsk::Shared
