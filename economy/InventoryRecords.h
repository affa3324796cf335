#pragma once

#include "engine/base/OrderedMap.h"
#include "online/ProgressRecords.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// What has changed since the server was last told. A time that was started unsent stands as its end, one that
// was only made longer as what was added.
struct SyncConsumablesInventory : Online::ConsumablesInventory
{
    // Nobody adds so much time: that would be until 1973.
    static bool IsEnd(std::int64_t time) { return time > 100'000'000'000; }
};
BOOST_DESCRIBE_STRUCT(SyncConsumablesInventory, (Online::ConsumablesInventory), ())

// What was last sent. Without an answer, only the server's next copy tells whether it has arrived.
struct SentConsumables
{
    bool isUnanswered = false;
    // It has arrived by then, if at all, and an older copy may be without it. A Unix time in milliseconds.
    std::int64_t arrivedBy = 0;
    Online::ConsumablesInventory sent = {};
    Online::ConsumablesInventory server = {}; // as it was last told
    // Gifts for a new player, not for one who comes back on a new device.
    std::vector<Online::Consumable> seeded = {};
};
BOOST_DESCRIBE_STRUCT(SentConsumables, (), (isUnanswered, arrivedBy, sent, server, seeded))

struct PauseData
{
    std::int64_t ExpirationAtPause = 0;
    std::int64_t Duration = 0; // milliseconds that were left
};
BOOST_DESCRIBE_STRUCT(PauseData, (), (ExpirationAtPause, Duration))

struct InventoryPauseData
{
    Engine::OrderedMap<Online::Consumable, PauseData> PauseDataByConsumable = {};
};
BOOST_DESCRIBE_STRUCT(InventoryPauseData, (), (PauseDataByConsumable))

} // namespace Vorsk::Shared
