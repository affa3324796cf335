#pragma once

#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "events/OnlineEventRecords.h"
#include "online/EventRecords.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
} // namespace Vorsk::Core
namespace Vorsk::Dorvik::Events
{
class WorldEvent;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class ICurrentUser;
class IRPCHandler;
} // namespace Online
class OnlineEventStore;

// What the player does in the server's events. It is written down, and counts on the device, before it is
// sent, and stays written down until the server has answered.
class OfflineEventProgress
{
public:
    using Instance = Online::WorldEventInstanceEntry;
    using Queue = std::vector<OnlineEventOfflineProgress>;

    struct Parties
    {
        OnlineEventStore& EventStore;
        IMutableStorage<Queue>& Offline;
        const Online::IConnectionHandler& Connection;
        Online::IRPCHandler& RpcHandler;
        const Online::ICurrentUser& User;
        Dorvik::Events::WorldEvent& Tracking;
        const Core::IDateTimeProvider& Dates;
        Core::IKeyValueStore& Preferences;
        Engine::FrameClock& Clock;
    };

    explicit OfflineEventProgress(const Parties& parties);

    // The server no longer knows the player's instance.
    Engine::Event<const std::string&> InstanceForgotten;

    // It ends the event for the player, so only the server can book it.
    bool IsLastStep(const std::string& onlineEventId, std::int32_t score) const;
    // False for the last step of an event, and for what isn't known.
    bool ProgressOffline(Online::PluginId plugin, const std::string& onlineEventId, std::int32_t score);
    bool LooseOffline(Online::PluginId plugin, const std::string& onlineEventId);
    bool IsSent(const std::string& onlineEventId) const { return !Find(onlineEventId); }

    // The player may have gone on on another device since the last connection, so the server is asked how an
    // event stands before anything is sent to it.
    void BeginConnection() { _known.clear(); }
    bool IsKnown(const std::string& onlineEventId) const { return _known.contains(onlineEventId); }
    // Something was sent that may have arrived.
    void Doubt(const std::string& onlineEventId) { _known.erase(onlineEventId); }
    // Sends all of it, as far as the server can be asked. What is left is tried again later.
    Engine::Task<> SyncOfflineData();

    // Takes what the server tells of an instance, together with what it hasn't heard of yet.
    void Store(const std::string& onlineEventId, std::optional<Instance> instance);

    void RemoveProgression(const std::string& onlineEventId);
    void RemoveAll(Online::PluginId plugin);

private:
    OnlineEventOfflineProgress* Find(const std::string& onlineEventId) const;
    OnlineEventOfflineProgress& GetOfflineProgress(Online::PluginId plugin, const Instance& instance);
    Online::LeaderboardEntry* FindOwnRow(Instance& instance) const;
    // Who isn't on the leaderboard has nothing yet, as far as anybody knows.
    std::int64_t OwnScore(Instance& instance) const;
    // Without a row only the server can tell what something counts for.
    bool CanCount(Instance& instance) const;
    void CloseLost(Instance& instance) const;
    void BelieveThatItRuns(const std::string& onlineEventId, Instance& instance) const;

    Engine::Task<> ReplayAllAsync();
    Engine::Task<bool> ReplayAsync(OnlineEventOfflineProgress progress);
    Engine::Task<bool> SendLossAsync(Online::WorldEventConfigId event);
    Engine::Task<bool> SendCountAsync(Online::WorldEventConfigId event);
    Engine::Task<bool> AskHowItStandsAsync(Online::WorldEventConfigId event);
    void TakeCount(const Online::WorldEventConfigId& event, std::optional<Instance> answer);

    const Parties _with;
    std::set<std::string> _known; // events of which this connection has told
    RetryTimer _retry;
    bool _isReplaying = false;
    Engine::Event<> _replayed;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
