#pragma once

#include "engine/base/DateTime.h"
#include "online/EventId.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// How far the player has come in one event.
struct EventParticipation
{
    Online::EventId WorldEventId = Online::EventId::None;
    std::string Name = {}; // with the number of the round
    Engine::DateTime End = {};
    std::int32_t NumCollected = 0;
    std::int32_t RewardLevel = 0;
    bool Finished = false;
    bool SeenPopup = false;
    bool DoneCallbackGiven = false;
};
BOOST_DESCRIBE_STRUCT(EventParticipation, (),
                      (WorldEventId, Name, End, NumCollected, RewardLevel, Finished, SeenPopup,
                       DoneCallbackGiven))

} // namespace Vorsk::Shared
