#pragma once

#include "analytics/events/IEventProducer.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Dorvik::Client
{

// An event as it stands in the journal and arrives at the server, a line each.
struct RawEvent
{
    std::int64_t app = 0;
    Fields arg;
    std::int64_t created = 0; // milliseconds since 1970; no two events of a run have the same
    std::int64_t id = 0;
    std::int64_t session = 0;
    std::int64_t user = 0; // 0: not known yet
};
BOOST_DESCRIBE_STRUCT(RawEvent, (), (app, arg, created, id, session, user))

// What a producer hands in: the event, and what the server's filter looks at.
struct EnrichedEvent
{
    RawEvent Event;
    std::string Group;
    std::int32_t Priority = 0;
};

// For people: " ========> TRACKING[time=1970-01-01T00:00:00.000Z, id=11, user=7, session=42] : amount='1' "
std::string Format(const RawEvent& event);

} // namespace Vorsk::Dorvik::Client
