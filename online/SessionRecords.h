#pragma once

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared::Online
{

// The analytics session that the player has begun.
struct Session
{
    std::int64_t id = 0;
};
BOOST_DESCRIBE_STRUCT(Session, (), (id))

struct ServerLogs
{
    std::vector<std::string> logs = {};
};
BOOST_DESCRIBE_STRUCT(ServerLogs, (), (logs))

// The answer to calls that either succeed or don't.
struct OperationResult
{
    bool success = false;
};
BOOST_DESCRIBE_STRUCT(OperationResult, (), (success))

} // namespace Vorsk::Shared::Online
