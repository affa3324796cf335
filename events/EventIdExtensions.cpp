#include "events/EventIdExtensions.h"

#include "engine/base/Record.h"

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

std::int32_t UsualRaceLength(EventId event)
{
    switch (event)
    {
    case EventId::AgilityRace:
        return 5;
    case EventId::EnduranceRace:
        return 12;
    case EventId::HatOfPossibility:
    case EventId::Duel:
    case EventId::EndOfContent:
    case EventId::BombBlast:
    case EventId::DailyMissions:
    case EventId::PetPlaytime:
    case EventId::Nurture:
    case EventId::None:
        break;
    }
    return 0;
}

std::vector<EventId> Races()
{
    std::vector<EventId> races;
    for (const auto& [event, name] : Engine::NamedValues<EventId>)
        if (UsualRaceLength(event) != 0)
            races.push_back(event);
    return races;
}

} // namespace Vorsk::Shared
