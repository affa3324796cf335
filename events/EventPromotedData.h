#pragma once

#include "online/EventId.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Whether an event that runs has opened its popup by itself.
struct EventPromotedData
{
    Online::EventId EventId = Online::EventId::None;
    bool HasBeenPromoted = false;
};
BOOST_DESCRIBE_STRUCT(EventPromotedData, (), (EventId, HasBeenPromoted))

} // namespace Vorsk::Shared
