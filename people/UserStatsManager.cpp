#include "people/UserStatsManager.h"

#include "core/DateTimeProvider.h"
#include "core/caches/DelegateCache.h"
#include "core/storage/PersistentKeyValueStorage.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

std::int64_t CountOf(const UserStats& stats, Statistic stat)
{
    const auto found = stats.stats.find(stat);
    return found == stats.stats.end() ? 0 : found->second;
}

} // namespace

UserStatsManager::UserStatsManager(IRPCHandler& rpcHandler, IMutableStorage<UserStats>& totals,
                                   LocalMutableStorage<UserStats>& delta, IMutableStorage<SentStats>& sent,
                                   const ICurrentUser& user, IConnectionHandler& connection,
                                   const Core::IDateTimeProvider& dates, Engine::Worker& worker,
                                   Engine::FrameClock& clock)
    : _rpcHandler(rpcHandler)
    , _totals(totals)
    , _delta(delta)
    , _sent(sent)
    , _user(user)
    , _others(
          std::make_unique<DelegateCache<std::int64_t, UserStats>>([this](std::int64_t userId)
                                                                   { return LoadAsync(userId); }),
          100, std::chrono::hours(2), [&dates] { return dates.UtcNow(); },
          std::make_unique<PersistentKeyValueStorage<CacheItem<UserStats>>>(worker, clock, "user_stats"))
    , _retry(connection, clock, [this] { Send(); })
{
    LoadOrReset(_totals);
    LoadOrReset(_delta);
    LoadOrReset(_sent);
    _connected = connection.OnConnected.Connect([this] { Send(); });
}

void UserStatsManager::IncrementPlayerStat(Statistic stat, std::int32_t amount)
{
    _delta.Data().stats[stat] += amount;
    _delta.Save();
    Send();
}

// One call at a time, or the second would count again what the first has sent.
void UserStatsManager::Send()
{
    if (!_isSending)
        _tasks.Start(SendAsync());
}

Engine::Task<> UserStatsManager::SendAsync()
{
    _isSending = true;
    bool isAnswered = true;
    while (isAnswered && !_delta.Data().stats.empty())
        isAnswered = co_await SendDeltaAsync();
    _isSending = false;
    if (!isAnswered)
        _retry.Start();
}

Engine::Task<bool> UserStatsManager::SendDeltaAsync()
{
    // The totals tell what became of a sending without an answer. To send it again unasked could count it
    // twice.
    const Result<UserStats> totals =
        co_await ForSamePlayer(_user, _rpcHandler.UserStatisticsService.Load({}));
    if (totals.HasError())
        co_return false;
    const UserStats known = totals.Value.value_or(UserStats());
    const auto hasArrived = [&](const auto& added)
    { return CountOf(known, added.first) == CountOf(_sent.Data().before, added.first) + added.second; };
    EndSending(std::ranges::all_of(_sent.Data().sent.stats, hasArrived), known);
    if (_delta.Data().stats.empty())
        co_return true;

    _sent.Data() = {.sent = _delta.Data(), .before = known};
    _sent.Save();
    const Result<UserStats> answer =
        co_await ForSamePlayer(_user, _rpcHandler.UserStatisticsService.Append(_delta.Data()));
    if (!answer.HasError())
        EndSending(true, answer.Value.value_or(UserStats()));
    co_return !answer.HasError();
}

void UserStatsManager::EndSending(bool hasArrived, const UserStats& totals)
{
    const SentStats last = std::exchange(_sent.Data(), {});
    auto& rest = _delta.Data().stats;
    if (hasArrived)
        for (const auto& [stat, amount] : last.sent.stats)
            if ((rest[stat] -= amount) == 0)
                rest.erase(stat);
    for (const auto& [stat, total] : totals.stats)
        _totals.Data().stats.insert_or_assign(stat, total);
    _sent.Save();
    _delta.Save();
    _totals.Save();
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
