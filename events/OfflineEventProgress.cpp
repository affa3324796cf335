#include "events/OfflineEventProgress.h"

#include "analytics/events/WorldEvent.h"
#include "core/DateTimeProvider.h"
#include "events/OnlineEventStore.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"

#include <algorithm>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

constexpr std::int32_t maxRetries = 3;

}

OfflineEventProgress::OfflineEventProgress(OnlineEventStore& events, IMutableStorage<Queue>& queue,
                                           IRPCHandler& rpcHandler, const ICurrentUser& user,
                                           Dorvik::Events::WorldEvent& tracking,
                                           const Core::IDateTimeProvider& dates)
    : _events(events)
    , _queue(queue)
    , _rpcHandler(rpcHandler)
    , _user(user)
    , _tracking(tracking)
    , _dates(dates)
{
    LoadOrReset(_queue);
}

LeaderboardEntry* OfflineEventProgress::FindOwnRow(Instance& instance) const
{
    const auto row = std::ranges::find(instance.items, _user.UserId(), &LeaderboardEntry::userId);
    return row == instance.items.end() ? nullptr : &*row;
}

// The last step is the server's: it decides who has won.
bool OfflineEventProgress::ProgressOffline(PluginId plugin, const std::string& onlineEventId,
                                           std::int32_t score)
{
    Instance* instance = _events.FindInstance(onlineEventId);
    const OnlineEventInfo* info = _events.FindInfo(onlineEventId);
    LeaderboardEntry* row = instance ? FindOwnRow(*instance) : nullptr;
    if (!info || !row || row->score + score >= info->numberOfLevels)
        return false;
    GetOfflineProgress(plugin, *instance).ProgressCount += score;
    row->score += score;
    _queue.Save();
    _events.SaveInstances();
    return true;
}

bool OfflineEventProgress::LooseOffline(PluginId plugin, const std::string& onlineEventId)
{
    Instance* instance = _events.FindInstance(onlineEventId);
    const OnlineEventInfo* info = _events.FindInfo(onlineEventId);
    LeaderboardEntry* row = instance ? FindOwnRow(*instance) : nullptr;
    if (!info || !row || row->score >= info->numberOfLevels)
        return false;
    row->active = false;
    row->finishedTs = _dates.UtcNow().UnixMilliseconds();
    instance->endedAt = row->finishedTs;
    instance->didWin = false;
    GetOfflineProgress(plugin, *instance).DidLoose = true;
    _queue.Save();
    _events.SaveInstances();
    return true;
}

OnlineEventOfflineProgress& OfflineEventProgress::GetOfflineProgress(PluginId plugin,
                                                                     const Instance& instance)
{
    Queue& queue = _queue.Data();
    const std::string id = instance.eventId.value_or("");
    const auto known = std::ranges::find(queue, id, &OnlineEventOfflineProgress::OnlineEventId);
    if (known != queue.end())
        return *known;
    return queue.emplace_back(OnlineEventOfflineProgress{
        .OnlineEventId = id, .EventInstanceId = instance.eventInstanceId, .PluginId = plugin});
}

void OfflineEventProgress::RemoveProgression(const std::string& onlineEventId)
{
    const auto removed = std::erase_if(_queue.Data(), [&](const OnlineEventOfflineProgress& progress)
                                       { return progress.OnlineEventId == onlineEventId; });
    if (removed > 0)
        _queue.Save();
}

void OfflineEventProgress::RemoveAll(PluginId plugin)
{
    std::erase_if(_queue.Data(), [plugin](const OnlineEventOfflineProgress& progress)
                  { return progress.PluginId == plugin; });
    _queue.Save();
}

// One at a time, or the same would be sent twice.
Engine::Task<> OfflineEventProgress::SyncOfflineData()
{
    if (_isReplaying)
    {
        co_await _replayed;
        co_return;
    }
    _isReplaying = true;
    while (!_queue.Data().empty() && co_await ReplayAsync(_queue.Data().front()))
    {
    }
    _isReplaying = false;
    _replayed.Raise();
}

// Sends what a record holds now, and leaves what is added meanwhile. False when the server can't be asked.
Engine::Task<bool> OfflineEventProgress::ReplayAsync(OnlineEventOfflineProgress progress)
{
    const std::string id = progress.OnlineEventId.value_or("");
    const Instance* instance = _events.FindInstance(id);
    if (!instance || instance->eventInstanceId != progress.EventInstanceId || progress.Retries >= maxRetries)
    {
        RemoveProgression(id);
        co_return true;
    }

    const WorldEventService& service = _rpcHandler.WorldEventService;
    const WorldEventConfigId event{.id = id, .type = progress.PluginId};
    const bool hasCount = !progress.DidLoose && progress.ProgressCount > 0;
    const Result<Instance> answer = co_await ForSamePlayer(
        _user, progress.DidLoose ? service.Loose(event)
               : hasCount
                   ? service.Progress({.eventId = id, .type = event.type, .count = progress.ProgressCount})
                   : service.Status(event));

    Queue& queue = _queue.Data();
    const auto record = std::ranges::find(queue, id, &OnlineEventOfflineProgress::OnlineEventId);
    if (answer.HasError())
    {
        if (record != queue.end() && (progress.DidLoose || hasCount))
            ++record->Retries;
        _queue.Save();
        co_return false;
    }
    if (answer.Value || !(progress.DidLoose || hasCount))
        _events.Store(id, answer.Value);
    if (answer.Value && hasCount)
        _tracking.Score(static_cast<std::int64_t>(event.type), id, progress.EventInstanceId.value_or(""),
                        progress.ProgressCount);
    if (record == queue.end())
        co_return true;
    record->ProgressCount -= progress.ProgressCount;
    if (progress.DidLoose || (record->ProgressCount <= 0 && !record->DidLoose))
        queue.erase(record);
    _queue.Save();
    co_return true;
}

} // namespace Vorsk::Shared
