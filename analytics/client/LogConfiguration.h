#pragma once

#include <boost/describe/class.hpp>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>

namespace Vorsk::Dorvik::Client
{

// What the server wants to hear, and how fast.
struct LogConfiguration
{
    std::int64_t version = 0; // 0: the server has never been asked
    std::int64_t minPriority = 0;
    std::int32_t ratePerSecond = 25;
    std::set<std::string> disabledEventGroups;
    std::set<std::int64_t> disabledEventIds;

    bool IsWanted(std::int64_t id, std::int32_t priority, const std::string& group) const
    {
        return priority >= minPriority && !disabledEventGroups.contains(group) &&
               !disabledEventIds.contains(id);
    }
};
BOOST_DESCRIBE_STRUCT(LogConfiguration, (),
                      (version, minPriority, ratePerSecond, disabledEventGroups, disabledEventIds))

// Keeps the last one, so that it is in force from the first event after a start.
class LogConfigurationManager
{
public:
    explicit LogConfigurationManager(const std::filesystem::path& folder);

    // The default one when there is none, or a damaged one.
    LogConfiguration Load() const;
    void Save(const LogConfiguration& configuration) const;

private:
    std::filesystem::path _file;
};

} // namespace Vorsk::Dorvik::Client
