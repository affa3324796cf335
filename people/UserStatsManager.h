#pragma once

#include "core/caches/DeferredLoadingCache.h"
#include "core/storage/LocalMutableStorage.h"
#include "core/storage/MergeStrat.h"
#include "core/storage/RetryTimer.h"
#include "engine/base/TaskScope.h"
#include "people/SentStats.h"

#include <cstdint>

namespace Engine
{
class FrameClock;
class Worker;
} // namespace Engine

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

namespace Online
{
class IRPCHandler;
}

// Totals only grow, and an older answer of the server may come late.
struct UserStatsMergeStrat final : IMergeStrat<Online::UserStats>
{
    Online::UserStats Merge(const Online::UserStats& local, const Online::UserStats& remote) const override;
};

// What players have done in all their time. The backend owns the totals and is only told what has been added.
class UserStatsManager
{
public:
    struct Parties
    {
        Online::IRPCHandler& RpcHandler;
        IMutableStorage<Online::UserStats>& Totals;
        LocalMutableStorage<Online::UserStats>& Delta; // what the backend hasn't confirmed
        IMutableStorage<SentStats>& Sent;
        Core::IKeyValueStore& Preferences;
        const Online::ICurrentUser& User;
        Online::IConnectionHandler& Connection;
        const Core::IDateTimeProvider& Dates;
        Engine::Worker& Worker;
        Engine::FrameClock& Clock;
    };

    explicit UserStatsManager(const Parties& parties);

    void IncrementPlayerStat(Online::Statistic stat, std::int32_t amount);
    Online::UserStats PlayerUserStats() const;
    // The last that is known, and then what the server says.
    DeferredPtr<std::int64_t, Online::UserStats> FindUserStat(std::int64_t userId);

private:
    Engine::Task<std::optional<Online::UserStats>> LoadAsync(std::int64_t userId);
    void Send();
    Engine::Task<> SendAsync();
    Engine::Task<bool> SendDeltaAsync();
    void EndSending(bool hasArrived, const Online::UserStats& totals);

    const Parties _with;
    DeferredLoadingCache<std::int64_t, Online::UserStats> _others;
    bool _isSending = false;
    RetryTimer _retry;
    Engine::Connection _connected;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
