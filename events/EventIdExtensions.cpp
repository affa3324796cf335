#include "events/EventIdExtensions.h"

namespace Vorsk::Shared
{

using Online::EventId;
using Online::PluginId;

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

PluginId ToPlugin(EventId event)
{
    switch (event)
    {
    case EventId::EndOfContent:
        return PluginId::END_OF_CONTENT;
    case EventId::AgilityRace:
        return PluginId::AGILITY_RACE;
    case EventId::EnduranceRace:
        return PluginId::ENDURANCE_RACE;
    case EventId::Duel:
        return PluginId::DUEL;
    case EventId::HatOfPossibility: // the device runs the rest
    case EventId::BombBlast:
    case EventId::DailyMissions:
    case EventId::PetPlaytime:
    case EventId::Nurture:
    case EventId::None:
        break;
    }
    return PluginId::UNSUPPORTED;
}

EventId FromPlugin(PluginId plugin)
{
    switch (plugin)
    {
    case PluginId::END_OF_CONTENT:
        return EventId::EndOfContent;
    case PluginId::AGILITY_RACE:
        return EventId::AgilityRace;
    case PluginId::ENDURANCE_RACE:
        return EventId::EnduranceRace;
    case PluginId::DUEL:
        return EventId::Duel;
    case PluginId::UNSUPPORTED:
    case PluginId::ECONOMY:
    case PluginId::NURTURE:
        break;
    }
    return EventId::None; // the server may know more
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
