#pragma once

#include "online/ProgressRecords.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// What was last added to the statistics, until the backend has answered, and what they were before.
struct SentStats
{
    Online::UserStats sent = {};
    Online::UserStats before = {};
};
BOOST_DESCRIBE_STRUCT(SentStats, (), (sent, before))

} // namespace Vorsk::Shared
