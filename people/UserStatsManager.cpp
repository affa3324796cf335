#include "people/UserStatsManager.h"

#include "core/DateTimeProvider.h"
#include "core/caches/DelegateCache.h"
#include "core/storage/PersistentKeyValueStorage.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"

#include <chrono>
#include <memory>

namespace Vorsk::Shared
{

using namespace Online;

UserStatsManager::UserStatsManager(IRPCHandler& rpcHandler, IMutableStorage<UserStats>& totals,
                                   LocalMutableStorage<UserStats>& delta, const ICurrentUser& user,
                                   const Core::IDateTimeProvider& dates, Engine::Worker& worker,
                                   Engine::FrameClock& clock)
    : _rpcHandler(rpcHandler)
    , _totals(totals)
    , _delta(delta)
    , _user(user)
    , _others(
          std::make_unique<DelegateCache<std::int64_t, UserStats>>([this](std::int64_t userId)
                                                                   { return LoadAsync(userId); }),
          100, std::chrono::hours(2), [&dates] { return dates.UtcNow(); },
          std::make_unique<PersistentKeyValueStorage<CacheItem<UserStats>>>(worker, clock, "user_stats"))
{
    LoadOrReset(_totals);
    LoadOrReset(_delta);
}

void UserStatsManager::IncrementPlayerStat(Statistic stat, std::int32_t amount)
{
    _delta.Data().stats[stat] += amount;
    _delta.Save();
    if (!_isSending)
        _tasks.Start(SendAsync());
}

// One call at a time, or the second would count again what the first has sent.
Engine::Task<> UserStatsManager::SendAsync()
{
    _isSending = true;
    while (!_delta.Data().stats.empty())
    {
        const UserStats sent = _delta.Data();
        const Result<UserStats> answer =
            co_await ForSamePlayer(_user, _rpcHandler.UserStatisticsService.Append(sent));
        if (answer.HasError())
            break;

        auto& rest = _delta.Data().stats;
        for (const auto& [stat, amount] : sent.stats)
            if ((rest[stat] -= amount) == 0)
                rest.erase(stat);
        _delta.Save();
        if (answer.Value)
            for (const auto& [stat, total] : answer.Value->stats)
                _totals.Data().stats.insert_or_assign(stat, total);
        _totals.Save();
    }
    _isSending = false;
}

UserStats UserStatsManager::PlayerUserStats() const
{
    UserStats stats = _totals.Data();
    for (const auto& [stat, amount] : _delta.Data().stats)
        stats.stats[stat] += amount;
    return stats;
}

DeferredPtr<std::int64_t, UserStats> UserStatsManager::FindUserStat(std::int64_t userId)
{
    return _others.Load(userId);
}

Engine::Task<std::optional<UserStats>> UserStatsManager::LoadAsync(std::int64_t userId)
{
    Result<UserStats> answer = co_await _rpcHandler.UserStatisticsService.LoadUserStats({userId});
    co_return answer.HasError() ? std::nullopt : std::move(answer.Value);
}

} // namespace Vorsk::Shared
