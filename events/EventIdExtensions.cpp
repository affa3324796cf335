#include "events/EventIdExtensions.h"

namespace Vorsk::Shared
{

using Online::EventId;

FeatureId ToFeatureId(EventId event)
{
    switch (event)
    {
    case EventId::HatOfPossibility:
    case EventId::BombBlast:
        return FeatureId::CollectEvent;
    case EventId::EndOfContent:
        return FeatureId::EndOfContent;
    case EventId::AgilityRace:
        return FeatureId::AgilityRaceEvent;
    case EventId::EnduranceRace:
        return FeatureId::EnduranceRaceEvent;
    case EventId::PetPlaytime:
        return FeatureId::PetPlaytime;
    case EventId::Nurture:
        return FeatureId::NurtureEvent;
    case EventId::Duel:
    case EventId::DailyMissions:
    case EventId::None:
        break;
    }
    return FeatureId::None;
}

EventId ToWorldEventId(FeatureId feature)
{
    switch (feature)
    {
    case FeatureId::NurtureEvent:
        return EventId::Nurture;
    case FeatureId::CollectEvent:
        return EventId::HatOfPossibility;
    case FeatureId::AgilityRaceEvent:
        return EventId::AgilityRace;
    case FeatureId::EnduranceRaceEvent:
        return EventId::EnduranceRace;
    case FeatureId::EndOfContent:
        return EventId::EndOfContent;
    case FeatureId::DailyMissions:
        return EventId::DailyMissions;
    case FeatureId::PetPlaytime:
        return EventId::PetPlaytime;
    default:
        return EventId::None;
    }
}

} // namespace Vorsk::Shared
