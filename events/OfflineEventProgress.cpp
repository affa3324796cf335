/*
 * Keeps the player's steps and losses in server events when they can't be sent at once, and sends
 * them later. ProgressOffline and LooseOffline write them into a saved queue and change the stored
 * instance right away. SyncOfflineData works through the queue from the front, and sends a loss,
 * sends a count, or first asks the server how the event stands. Store merges an instance from the
 * server with what is still unsent. Pointers from Find lead into the queue, so they are looked up
 * again after a wait.
 */
#include "events/OfflineEventProgress.h"

#include "analytics/events/WorldEvent.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "events/InstanceAnswer.h"
#include "events/OnlineEventStore.h"
#include "online/IRPCHandler.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;

namespace
{

constexpr std::int32_t maxRetries = 3; // of what the server refuses
constexpr std::int64_t clockTolerance = std::chrono::milliseconds(std::chrono::minutes(10)).count();

} // namespace

OfflineEventProgress::OfflineEventProgress(const Parties& parties)
    : _with(parties)
    , _retry(parties.Connection, parties.Clock, [this] { _tasks.Start(SyncOfflineData()); })
{
    LoadOrReset(_with.Offline);
}

// --- Written down

OnlineEventOfflineProgress* OfflineEventProgress::Find(const std::string& onlineEventId) const
{
    Queue& queue = _with.Offline.Data();
    const auto record = std::ranges::find(queue, onlineEventId, &OnlineEventOfflineProgress::OnlineEventId);
    return record == queue.end() ? nullptr : &*record;
}

// An event has one record, which stays bound to the instance for which it was begun; Store and
// ReplayAsync drop it once the instance is another.
OnlineEventOfflineProgress& OfflineEventProgress::GetOfflineProgress(PluginId plugin,
                                                                     const Instance& instance)
{
    const std::string id = instance.eventId.value_or("");
    if (OnlineEventOfflineProgress* known = Find(id))
        return *known;
    return _with.Offline.Data().emplace_back(OnlineEventOfflineProgress{
        .OnlineEventId = id, .EventInstanceId = instance.eventInstanceId, .PluginId = plugin});
}

LeaderboardEntry* OfflineEventProgress::FindOwnRow(Instance& instance) const
{
    const auto row = std::ranges::find(instance.items, _with.User.UserId(), &LeaderboardEntry::userId);
    return row == instance.items.end() ? nullptr : &*row;
}

std::int64_t OfflineEventProgress::OwnScore(Instance& instance) const
{
    const LeaderboardEntry* row = FindOwnRow(instance);
    return row ? row->score : 0;
}

bool OfflineEventProgress::CanCount(Instance& instance) const
{
    // Without the player's row OwnScore answers 0, however far he has got, so offline there is
    // nothing to count on.
    return FindOwnRow(instance) || _with.Connection.IsConnected();
}

// The server decides who has won. The show has no last step.
bool OfflineEventProgress::IsLastStep(const std::string& onlineEventId, std::int32_t score) const
{
    Instance* instance = _with.EventStore.FindInstance(onlineEventId);
    const OnlineEventInfo* info = _with.EventStore.FindInfo(onlineEventId);
    // With 10 levels and a score of 9, one more step gives 10 and is the last; ProgressOffline
    // then refuses it and answers false with nothing changed.
    return instance && info && info->numberOfLevels > 0 &&
           OwnScore(*instance) + score >= info->numberOfLevels;
}

bool OfflineEventProgress::ProgressOffline(PluginId plugin, const std::string& onlineEventId,
                                           std::int32_t score)
{
    Instance* instance = _with.EventStore.FindInstance(onlineEventId);
    if (!instance || !CanCount(*instance) || !_with.EventStore.FindInfo(onlineEventId) ||
        IsLastStep(onlineEventId, score))
        return false;
    // Queue and row rise together: Store later lays the queued count on top of the score that the
    // server tells.
    GetOfflineProgress(plugin, *instance).ProgressCount += score;
    if (LeaderboardEntry* row = FindOwnRow(*instance))
        row->score += score;
    _with.Offline.Save();
    _with.EventStore.Store(onlineEventId, *instance); // he may have overtaken somebody
    return true;
}

bool OfflineEventProgress::LooseOffline(PluginId plugin, const std::string& onlineEventId)
{
    Instance* instance = _with.EventStore.FindInstance(onlineEventId);
    const OnlineEventInfo* info = _with.EventStore.FindInfo(onlineEventId);
    if (!instance || !CanCount(*instance) || !info || instance->didWin ||
        OwnScore(*instance) >= info->numberOfLevels)
        return false;
    CloseLost(*instance);
    GetOfflineProgress(plugin, *instance).DidLoose = true;
    _with.Offline.Save();
    _with.EventStore.SaveInstances();
    return true;
}

void OfflineEventProgress::CloseLost(Instance& instance) const
{
    instance.endedAt = _with.Dates.UtcNow().UnixMilliseconds();
    instance.didWin = false;
    if (LeaderboardEntry* row = FindOwnRow(instance))
    {
        row->active = false;
        row->finishedTs = instance.endedAt;
    }
}

// A device whose clock is ahead would end it early.
void OfflineEventProgress::BelieveThatItRuns(const std::string& onlineEventId, Instance& instance) const
{
    // With endsAt at 12:00 and the device at 12:04, late is 4 minutes and endsAt moves to 12:10.
    // At 12:11 the tolerance is used up and endsAt stays as it is.
    const std::int64_t late = _with.Dates.UtcNow().UnixMilliseconds() - instance.endsAt;
    const bool seemsOver = instance.endedAt == 0 && !instance.didWin && late > 0 && late < clockTolerance;
    const std::int64_t grace = seemsOver ? clockTolerance : 0;
    instance.endsAt += grace;
    OnlineEventInfo* info = _with.EventStore.FindInfo(onlineEventId);
    if (info && std::exchange(info->graceTime, grace) != grace)
        _with.EventStore.SaveInfos();
}

void OfflineEventProgress::Store(const std::string& onlineEventId, std::optional<Instance> instance)
{
    if (instance)
    {
        _known.insert(onlineEventId);
        BelieveThatItRuns(onlineEventId, *instance);
    }
    // A loss on the device stands even when the server tells that the instance has ended, but a
    // win on the server or another instance removes it.
    const OnlineEventOfflineProgress* unsent = Find(onlineEventId);
    // What was done in an earlier instance, or after this one was won or over, changes nothing any more.
    if (unsent && instance &&
        (instance->didWin || instance->eventInstanceId != unsent->EventInstanceId ||
         (instance->endedAt != 0 && !unsent->DidLoose)))
    {
        RemoveProgression(onlineEventId);
        unsent = nullptr;
    }
    LeaderboardEntry* row = unsent && instance ? FindOwnRow(*instance) : nullptr;
    if (unsent && instance && unsent->DidLoose)
        CloseLost(*instance);
    else if (row)
    {
        // The server's score may or may not hold what was last sent. With ProgressCount 3,
        // SentCount 2 and SentScore 7, a score of 7 gets 1 and becomes 8; a score of 5 gets the
        // whole 3 and becomes 8 too.
        const bool hasArrived = unsent->SentCount > 0 && row->score >= unsent->SentScore;
        row->score += unsent->ProgressCount - (hasArrived ? unsent->SentCount : 0);
    }
    _with.EventStore.Store(onlineEventId, std::move(instance));
}

void OfflineEventProgress::RemoveProgression(const std::string& onlineEventId)
{
    const auto removed = std::erase_if(_with.Offline.Data(), [&](const OnlineEventOfflineProgress& progress)
                                       { return progress.OnlineEventId == onlineEventId; });
    if (removed > 0)
        _with.Offline.Save();
}

void OfflineEventProgress::RemoveAll(PluginId plugin)
{
    std::erase_if(_with.Offline.Data(), [plugin](const OnlineEventOfflineProgress& progress)
                  { return progress.PluginId == plugin; });
    _with.Offline.Save();
}

// --- Sent

// One at a time, or the same would be sent twice. It goes on when the scene that has asked for it ends.
Engine::Task<> OfflineEventProgress::SyncOfflineData()
{
    if (_isReplaying)
        co_await _replayed;
    else
        co_await _tasks.Run(ReplayAllAsync());
}

Engine::Task<> OfflineEventProgress::ReplayAllAsync()
{
    _isReplaying = true;
    bool goesOn = true;
    while (goesOn && !_with.Offline.Data().empty())
    {
        // After an error nobody must wait for ever.
        Engine::Task<bool> replay = ReplayAsync(_with.Offline.Data().front());
        co_await replay.WhenDone();
        // The loop ends at the first false, so a record that can't be sent holds back those behind
        // it.
        goesOn = !replay.HasFailed() && co_await std::move(replay);
    }
    _isReplaying = false;
    if (!_with.Offline.Data().empty())
        _retry.Start();
    _replayed.Raise();
}

// False when the server can't be asked.
Engine::Task<bool> OfflineEventProgress::ReplayAsync(OnlineEventOfflineProgress progress)
{
    // progress is a copy, since the queue may change while the server is asked.
    const WorldEventConfigId event{.id = progress.OnlineEventId.value_or(""), .type = progress.PluginId};
    const Instance* instance = _with.EventStore.FindInstance(*event.id);
    // Dropped without asking the server: a record for another or vanished instance, one refused
    // three times, or one with neither a loss nor a count. The answer is true, so the loop goes on
    // with the next.
    if (!instance || instance->eventInstanceId != progress.EventInstanceId ||
        progress.Retries >= maxRetries || (!progress.DidLoose && progress.ProgressCount <= 0))
    {
        RemoveProgression(*event.id);
        co_return true;
    }
    if (!_with.Connection.IsConnected())
        co_return false;
    // A SentCount left over means that an earlier answer was lost or the sending was broken off.
    // To send again without asking could count the same steps twice.
    if (progress.SentCount > 0 || !IsKnown(*event.id))
        co_return co_await AskHowItStandsAsync(event);
    if (progress.DidLoose)
        co_return co_await SendLossAsync(event);
    co_return co_await SendCountAsync(event);
}

Engine::Task<bool> OfflineEventProgress::SendLossAsync(WorldEventConfigId event)
{
    const Result<Instance> answer =
        co_await ForInstance(_with.User, _with.RpcHandler.WorldEventService.Loose(event));
    OnlineEventOfflineProgress* record = Find(*event.id);
    // A request in doubt may have reached the server, so it doesn't use up a try.
    if (answer.HasError() && !answer.IsInDoubt && record)
    {
        ++record->Retries;
        _with.Offline.Save();
    }
    if (answer.HasError())
        co_return false;
    // Removed before Store, which would otherwise find the loss and close the fresh instance once
    // more with the device's time.
    RemoveProgression(*event.id);
    if (answer.Value)
        Store(*event.id, answer.Value);
    else
        InstanceForgotten.Raise(*event.id);
    co_return true;
}

// What is added meanwhile waits for the next time.
Engine::Task<bool> OfflineEventProgress::SendCountAsync(WorldEventConfigId event)
{
    OnlineEventOfflineProgress* record = Find(*event.id);
    const std::int32_t count = record->ProgressCount;
    const LeaderboardEntry* row = FindOwnRow(*_with.EventStore.FindInstance(*event.id));
    // Should the answer be lost, this tells whether it has arrived. It must outlive the game.
    record->SentCount = count;
    // The row already holds the count, as ProgressOffline has raised it, so this is the score to
    // expect once it has arrived: 5 on the server and 2 unsent give 7.
    record->SentScore = row ? row->score : count;
    _with.Offline.Save();
    const std::int64_t player = _with.User.UserId();
    // Nothing is sent before the mark is saved. If saving fails, SentCount stays, and the next try
    // asks the server first.
    const bool isSaved = co_await _with.Preferences.SaveAtOnceAsync();
    if (!isSaved || player != _with.User.UserId())
        co_return false;

    Result<Instance> answer =
        co_await ForInstance(_with.User, _with.RpcHandler.WorldEventService.Progress(
                                             {.eventId = event.id, .type = event.type, .count = count}));
    record = player == _with.User.UserId() ? Find(*event.id) : nullptr;
    // After a clear refusal SentCount goes back to 0, and the same steps can be sent again. In
    // doubt it stays, for AskHowItStandsAsync to settle.
    if (answer.HasError() && !answer.IsInDoubt && record)
    {
        record->Retries += _with.Connection.IsConnected() ? 1 : 0; // or it has never left the device
        record->SentCount = 0;
        _with.Offline.Save();
    }
    if (answer.HasError() || !record)
        co_return false;
    TakeCount(event, std::move(answer.Value));
    co_return true;
}

Engine::Task<bool> OfflineEventProgress::AskHowItStandsAsync(WorldEventConfigId event)
{
    Result<Instance> status =
        co_await ForInstance(_with.User, _with.RpcHandler.WorldEventService.Status(event));
    OnlineEventOfflineProgress* record = Find(*event.id);
    if (status.HasError() || !record)
        co_return false;
    const bool isSame = status.Value && status.Value->eventInstanceId == record->EventInstanceId;
    if (!isSame && !IsKnown(*event.id))
    {
        RemoveProgression(*event.id); // it was for an instance that is over
        co_return true;
    }
    // A score below SentScore shows that the count hasn't arrived. With SentCount back at 0 it can
    // be sent in the next turn of the loop.
    if (status.Value && (record->SentCount == 0 || OwnScore(*status.Value) < record->SentScore))
    {
        record->SentCount = 0;
        _with.Offline.Save();
        Store(*event.id, std::move(status.Value));
    }
    else
        TakeCount(event, std::move(status.Value));
    co_return true;
}

void OfflineEventProgress::TakeCount(const WorldEventConfigId& event, std::optional<Instance> answer)
{
    OnlineEventOfflineProgress& record = *Find(*event.id);
    // What was sent is taken off and no more: with ProgressCount 3 and SentCount 2, one step added
    // meanwhile stays for the next time.
    const std::int32_t count = std::exchange(record.SentCount, 0);
    record.ProgressCount -= count;
    record.Retries = 0;
    if (answer)
        _with.Tracking.Score(static_cast<std::int64_t>(event.type), *event.id,
                             record.EventInstanceId.value_or(""), count);
    // record refers into the queue, so it must not be used after the removal.
    if (record.ProgressCount <= 0 && !record.DidLoose)
        RemoveProgression(*event.id);
    _with.Offline.Save();
    if (answer)
        Store(*event.id, std::move(answer));
    else
        InstanceForgotten.Raise(*event.id);
}

} // namespace Vorsk::Shared
