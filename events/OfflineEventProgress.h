#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "events/OnlineEventRecords.h"
#include "online/EventRecords.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}
namespace Vorsk::Dorvik::Events
{
class WorldEvent;
}

namespace Vorsk::Shared
{

namespace Online
{
class ICurrentUser;
class IRPCHandler;
} // namespace Online
class OnlineEventStore;

// What the player does in the server's events without a connection. It counts on the device at once, and is
// sent with the next connection.
class OfflineEventProgress
{
public:
    using Queue = std::vector<OnlineEventOfflineProgress>;

    OfflineEventProgress(OnlineEventStore& events, IMutableStorage<Queue>& queue,
                         Online::IRPCHandler& rpcHandler, const Online::ICurrentUser& user,
                         Dorvik::Events::WorldEvent& tracking, const Core::IDateTimeProvider& dates);

    // False for the last step of an event, and for what isn't known.
    bool ProgressOffline(Online::PluginId plugin, const std::string& onlineEventId, std::int32_t score);
    bool LooseOffline(Online::PluginId plugin, const std::string& onlineEventId);

    // Sends all of it, as far as the server can be asked.
    Engine::Task<> SyncOfflineData();

    void RemoveProgression(const std::string& onlineEventId);
    void RemoveAll(Online::PluginId plugin);

private:
    using Instance = Online::WorldEventInstanceEntry;

    Online::LeaderboardEntry* FindOwnRow(Instance& instance) const;
    OnlineEventOfflineProgress& GetOfflineProgress(Online::PluginId plugin, const Instance& instance);
    Engine::Task<bool> ReplayAsync(OnlineEventOfflineProgress progress);

    OnlineEventStore& _events;
    IMutableStorage<Queue>& _queue;
    Online::IRPCHandler& _rpcHandler;
    const Online::ICurrentUser& _user;
    Dorvik::Events::WorldEvent& _tracking;
    const Core::IDateTimeProvider& _dates;
    bool _isReplaying = false;
    Engine::Event<> _replayed;
};

} // namespace Vorsk::Shared
