#pragma once

#include "engine/base/OrderedMap.h"
#include "online/ProgressRecords.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>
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

// What was last sent, and how the server's next copy tells whether it has arrived.
struct SentConsumables
{
    bool isUnanswered = false;
    std::int64_t sentAt = 0; // a Unix time in milliseconds
    Online::ConsumablesInventory sent = {};
    Online::ConsumablesInventory server = {}; // as it was last told
    // This device's digit among those that count the sendings.
    std::int32_t place = -1;
    std::int32_t digit = 0;
    std::string device = {}; // whose digit it is: a backup may have brought all this to another one
    // How many the server must have for what was spent since.
    Engine::OrderedMap<Online::Consumable, std::int64_t> needed = {};
    // Gifts for a new player, not for one who comes back on a new device.
    std::vector<Online::Consumable> seeded = {};
    // When each time began whose end is unsent.
    Engine::OrderedMap<Online::Consumable, std::int64_t> begun = {};

    // Not stored:
    bool isUnderWay = false;                    // the answer may still come
    bool isServerFresh = false;                 // told since it was last asked
    Online::ConsumablesInventory restored = {}; // what was unsent when the game started
};
BOOST_DESCRIBE_STRUCT(SentConsumables, (),
                      (isUnanswered, sentAt, sent, server, place, digit, device, needed, seeded, begun))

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
