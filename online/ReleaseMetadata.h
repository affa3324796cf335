#pragma once

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>

namespace Vorsk::Shared::Online
{

struct Version
{
    std::int64_t major = 0;
    std::int64_t minor = 0;
    std::int64_t patch = 0;
};
BOOST_DESCRIBE_STRUCT(Version, (), (major, minor, patch))

// A release of new levels, and the client versions in use.
struct ReleaseMetadata
{
    std::int64_t nextRelease = 0; // when these levels come out, as a Unix time in milliseconds
    std::int64_t maxLevel = 0;
    std::optional<Version> latest = {};
    std::optional<Version> minimum = {}; // an older client may no longer play
};
BOOST_DESCRIBE_STRUCT(ReleaseMetadata, (), (nextRelease, maxLevel, latest, minimum))

} // namespace Vorsk::Shared::Online
