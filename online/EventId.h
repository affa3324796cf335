/*
 * Numbers the events and lists them for Boost.Describe. No event has 1 or 2, and None is 11, so a
 * zeroed value means HatOfPossibility.
 */
#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared::Online
{

// The events around the levels.
enum class EventId : std::int32_t
{
    HatOfPossibility = 0,
    Duel = 3,
    EndOfContent = 4,
    AgilityRace = 5,
    BombBlast = 6,
    EnduranceRace = 7,
    DailyMissions = 8,
    PetPlaytime = 9,
    Nurture = 10,
    None = 11
};
BOOST_DESCRIBE_ENUM(EventId, HatOfPossibility, Duel, EndOfContent, AgilityRace, BombBlast, EnduranceRace,
                    DailyMissions, PetPlaytime, Nurture, None)

} // namespace Vorsk::Shared::Online
