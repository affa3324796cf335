#pragma once

#include "core/storage/Storage.h"
#include "engine/base/OrderedMap.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <span>

namespace Vorsk::Shared
{

struct BackToSocialData
{
    Engine::OrderedMap<std::int64_t, std::int64_t> LevelByUserId;
};
BOOST_DESCRIBE_STRUCT(BackToSocialData, (), (LevelByUserId))

// Remembers how far each friend was when the player last saw him.
class BackToSocialManager
{
public:
    static constexpr std::int64_t NeverSeen = -1;

    explicit BackToSocialManager(IMutableStorage<BackToSocialData>& storage)
        : _storage(storage)
    {
        LoadOrReset(_storage);
    }

    std::int64_t LastSeenLevel(std::int64_t userId) const;
    void RecordLastSeenLevel(std::int64_t userId, std::int64_t level);
    // Forgets who is no friend any more.
    void CleanUp(std::span<const Online::UserProfile> friends);

    // Another one than the player saw in front.
    bool IsNewLeader(const Online::UserProfile& first) const;
    // Of friends who are new or have got further.
    int CalculateNumAlerts(std::span<const Online::UserProfile> friends) const;

private:
    IMutableStorage<BackToSocialData>& _storage;
};

} // namespace Vorsk::Shared
