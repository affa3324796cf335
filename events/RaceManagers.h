#pragma once

#include "events/OnlineEventRecords.h"
#include "online/EventId.h"

#include <cstdint>

// What the screens of a race know of the offer that runs.
namespace Vorsk::Shared
{

struct AgilityRaceManager
{
    static constexpr std::int32_t AgilityMaxStage = 3;

    void SetupConfig(const OnlineEventInfo& info)
    {
        AgilityRaceMax = info.numberOfLevels;
        AgilityStage = info.tier + 1;
    }

    std::int32_t AgilityRaceMax = 5; // levels to win
    std::int32_t AgilityStage = 0;   // counted from 1
};

struct EnduranceRaceManager
{
    static constexpr std::int32_t MaxTopList = 3;

    void SetupConfig(const OnlineEventInfo& info) { EnduranceRaceMax = info.numberOfLevels; }

    std::int32_t EnduranceRaceMax = 12; // levels to win
};

// How many levels win a race.
inline std::int32_t LevelsToWin(Online::EventId race, const AgilityRaceManager& hurdles,
                                const EnduranceRaceManager& longRun)
{
    switch (race)
    {
    case Online::EventId::AgilityRace:
        return hurdles.AgilityRaceMax;
    case Online::EventId::EnduranceRace:
        return longRun.EnduranceRaceMax;
    case Online::EventId::HatOfPossibility:
    case Online::EventId::Duel:
    case Online::EventId::EndOfContent:
    case Online::EventId::BombBlast:
    case Online::EventId::DailyMissions:
    case Online::EventId::PetPlaytime:
    case Online::EventId::Nurture:
    case Online::EventId::None:
        break;
    }
    return 0;
}

} // namespace Vorsk::Shared
