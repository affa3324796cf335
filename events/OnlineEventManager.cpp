#include "events/OnlineEventManager.h"

#include "analytics/events/WorldEvent.h"
#include "core/DateTimeProvider.h"
#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"
#include "online/IInboxManager.h"
#include "online/IRPCHandler.h"
#include "online/QueuedActionService.h"
#include "online/SamePlayer.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;
using Instance = WorldEventInstanceEntry;

namespace
{

PluginId ToPlugin(EventId event)
{
    switch (event)
    {
    case EventId::EndOfContent:
        return PluginId::END_OF_CONTENT;
    case EventId::AgilityRace:
        return PluginId::AGILITY_RACE;
    case EventId::EnduranceRace:
        return PluginId::ENDURANCE_RACE;
    default:
        return PluginId::DUEL;
    }
}

EventId FromPlugin(PluginId plugin)
{
    switch (plugin)
    {
    case PluginId::END_OF_CONTENT:
        return EventId::EndOfContent;
    case PluginId::AGILITY_RACE:
        return EventId::AgilityRace;
    case PluginId::ENDURANCE_RACE:
        return EventId::EnduranceRace;
    case PluginId::DUEL:
        return EventId::Duel;
    default:
        return EventId::None;
    }
}

std::int64_t CodeOf(PluginId plugin)
{
    return static_cast<std::int64_t>(plugin);
}

std::optional<std::string> FindId(const std::map<PluginId, std::string>& ids, PluginId plugin)
{
    const auto found = ids.find(plugin);
    return found == ids.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

bool DoseEventNeedCleanup(const Instance& instance, Engine::DateTime now)
{
    return instance.didWin || instance.endedAt != 0 ||
           Engine::DateTime::FromUnixMilliseconds(instance.endsAt) < now;
}

std::int64_t GetUserIdScore(const Instance& instance, std::int64_t userId)
{
    const auto row = std::ranges::find(instance.items, userId, &LeaderboardEntry::userId);
    return row == instance.items.end() ? -1 : row->score;
}

OnlineEventManager::OnlineEventManager(const Parties& parties)
    : _with(parties)
    , _events(parties.Infos, parties.Instances)
    , _offline({_events, parties.Offline, parties.Connection, parties.RpcHandler, parties.User,
                parties.Tracking, parties.Dates, parties.Preferences, parties.Clock})
    , _session(parties.User)
{
    _with.Inbox.RegisterHandler<WorldEventFinishedInstanceEntry>(
        [this](const MessageId&, const WorldEventFinishedInstanceEntry& result)
        {
            TakeResult(result);
            return true;
        });
    _joined = _events.OnJoined.Connect(
        [this](const Instance& instance)
        {
            if (GetMapping(instance.eventId.value_or("")) == PluginId::END_OF_CONTENT)
                OnRoundBegan.Raise();
        });
    _focusLost = parties.Engine.OnFocusedLost.Connect([this] { ScheduleStarts(); });
}

OnlineEventManager::~OnlineEventManager()
{
    _with.Inbox.UnregisterHandler<WorldEventFinishedInstanceEntry>();
}

void OnlineEventManager::Start()
{
    const auto connect = [this] { _tasks.Start(StartAsync()); };
    _connected = _with.Connection.OnConnected.Connect(connect);
    _inboxLoaded = _with.Inbox.OnInboxLoaded().Connect([this] { _session->HasReadInbox = true; });
    if (_with.Connection.IsConnected())
        connect();
}

// Brings what the device remembers up to date, with every connection.
Engine::Task<> OnlineEventManager::StartAsync()
{
    const std::int64_t player = _with.User.UserId();
    if (!std::exchange(_session->IsInitialised, true))
        for (const OnlineEventInfo& info : _events.Infos())
            if (_events.FindInstance(info.eventId.value_or("")))
                _session->Active[info.eventIdType] = *info.eventId;
    co_await _offline.SyncOfflineData();
    for (const Instance& stored : std::vector(_events.Instances()))
    {
        const std::string id = stored.eventId.value_or("");
        std::optional<Instance> instance = co_await SynchroniseAsync(id);
        if (player != _with.User.UserId())
            co_return;
        const Instance* known = _events.FindInstance(id);
        if (known && known->eventInstanceId == stored.eventInstanceId) // or it was claimed meanwhile
            _offline.Store(id, std::move(instance));
    }
}

Engine::Task<std::optional<Instance>> OnlineEventManager::SynchroniseAsync(std::string onlineEventId)
{
    const OnlineEventInfo* info = _events.FindInfo(onlineEventId);
    if (!info)
        co_return std::nullopt;
    const WorldEventConfigId event{.id = onlineEventId, .type = info->eventIdType};
    Result<Instance> answer = co_await _with.RpcHandler.WorldEventService.Status(event);
    if (!answer.HasError() && answer.Value)
        co_return std::move(answer.Value);
    // The server forgets an instance that is over, but the player hasn't seen the end, which may be in the
    // inbox.
    const Instance* known = _events.FindInstance(onlineEventId);
    const bool isKept =
        known && (answer.HasError() || known->didWin || known->endedAt != 0 || !_session->HasReadInbox);
    co_return isKept ? std::optional(*known) : std::nullopt;
}

Engine::Task<bool> OnlineEventManager::SetupEvent(EventId event, std::string onlineEventId)
{
    if (!_session->IsInitialised)
        co_await StartAsync();
    const PluginId plugin = ToPlugin(event);
    _session->Configured.emplace(plugin, onlineEventId);
    if (const Instance* instance = _events.FindInstance(onlineEventId))
    {
        EventDoneCheck(plugin, *instance);
        co_return true;
    }
    const Result<WorldEventOffer> offer = co_await ForSamePlayer(
        _with.User, _with.RpcHandler.WorldEventService.Get({.id = onlineEventId, .type = plugin}));
    if (offer.HasError())
        co_return false;
    _events.SaveActivation(onlineEventId, plugin, offer.Value);
    co_return true;
}

Engine::Task<bool> OnlineEventManager::OnlineEventStart(EventId event, std::string onlineEventId)
{
    co_await SetupEvent(event, onlineEventId);
    const auto offer = GetNextAvailableEvent(event);
    if (!offer || offer->startTime > _with.Dates.UtcNow())
        co_return false;
    if (Status(event) || offer->eventEndTime >= _with.Dates.UtcNow())
        co_return true;
    TeardownEvent(event);
    co_await SetupEvent(event, std::move(onlineEventId));
    const auto next = GetNextAvailableEvent(event);
    co_return next && next->startTime <= _with.Dates.UtcNow() && next->eventEndTime >= _with.Dates.UtcNow();
}

void OnlineEventManager::TeardownEvent(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    std::erase_if(_events.Instances(), [&](const Instance& instance)
                  { return GetMapping(instance.eventId.value_or("")) == plugin; });
    std::erase_if(_events.Infos(), [&](const OnlineEventInfo& info) { return info.eventIdType == plugin; });
    _session->Configured.erase(plugin);
    _session->Active.erase(plugin);
    _events.SaveInfos();
    _events.SaveInstances();
    _offline.RemoveAll(plugin);
}

std::optional<OnlineEventInfo> OnlineEventManager::GetNextAvailableEvent(EventId event) const
{
    const std::optional<std::string> id = FindId(_session->Configured, ToPlugin(event));
    const OnlineEventInfo* info = id ? _events.FindInfo(*id) : nullptr;
    return info ? std::optional(*info) : std::nullopt;
}

std::optional<Instance> OnlineEventManager::Status(EventId event) const
{
    const Instance* instance = FindActive(ToPlugin(event));
    return instance ? std::optional(*instance) : std::nullopt;
}

std::optional<std::int64_t> OnlineEventManager::EndsAt() const
{
    const Instance* instance = FindActive(PluginId::END_OF_CONTENT);
    return instance ? std::optional(instance->endsAt) : std::nullopt;
}

std::optional<std::int64_t> OnlineEventManager::Points() const
{
    const Instance* instance = FindActive(PluginId::END_OF_CONTENT);
    if (!instance || DoseEventNeedCleanup(*instance, _with.Dates.UtcNow()))
        return std::nullopt;
    return std::max<std::int64_t>(GetUserIdScore(*instance, _with.User.UserId()), 0);
}

Engine::Task<std::optional<Instance>> OnlineEventManager::Join(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const std::optional<std::string> id = FindId(_session->Configured, plugin);
    if (!id)
        co_return std::nullopt;
    _session->Active[plugin] = *id;
    if (!_events.FindInfo(*id))
        co_return std::nullopt;
    const Result<Instance> answer = co_await ForSamePlayer(
        _with.User, _with.RpcHandler.WorldEventService.Join({.id = *id, .type = plugin}));
    OnlineEventInfo* info = _events.FindInfo(*id);
    if (answer.HasError() || !answer.Value || !info)
        co_return std::nullopt;
    info->eventInstanceId = answer.Value->eventInstanceId;
    _events.SaveInfos();
    _events.Store(*id, answer.Value);
    _with.Tracking.Join2(CodeOf(plugin), *id, answer.Value->eventInstanceId.value_or(""), info->tier);
    co_return *_events.FindInstance(*id);
}

Engine::Task<bool> OnlineEventManager::Progress(EventId event, std::int32_t score)
{
    const PluginId plugin = ToPlugin(event);
    const Instance* instance = FindActive(plugin);
    if (!instance)
        co_return false;
    const std::string id = *instance->eventId;
    if (_offline.ProgressOffline(plugin, id, score))
        co_return co_await SendAsync(plugin, id);
    const Result<Instance> answer = co_await ForSamePlayer(
        _with.User,
        _with.RpcHandler.WorldEventService.Progress({.eventId = id, .type = plugin, .count = score}));
    if (answer.HasError() || !co_await TakeAnswerAsync(plugin, id, answer.Value))
        co_return false;
    _with.Tracking.Score(CodeOf(plugin), id, answer.Value->eventInstanceId.value_or(""), score);
    co_return true;
}

Engine::Task<bool> OnlineEventManager::Loose(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const Instance* instance = FindActive(plugin);
    if (!instance || !_offline.LooseOffline(plugin, *instance->eventId))
        co_return false;
    co_return co_await SendAsync(plugin, *instance->eventId);
}

Engine::Task<bool> OnlineEventManager::SendAsync(PluginId plugin, std::string onlineEventId)
{
    bool isKnown = true;
    const Engine::Connection forgotten =
        _offline.InstanceForgotten.Connect([&](const std::string& id) { isKnown &= id != onlineEventId; });
    co_await _offline.SyncOfflineData();
    if (!isKnown)
    {
        co_await CloseAsync(plugin, onlineEventId);
        co_return false;
    }
    const Instance* instance = _events.FindInstance(onlineEventId);
    if (instance && _offline.IsSent(onlineEventId))
        EventDoneCheck(plugin, *instance);
    co_return true;
}

Engine::Task<bool> OnlineEventManager::TakeAnswerAsync(PluginId plugin, std::string onlineEventId,
                                                       std::optional<Instance> answer)
{
    if (!answer)
    {
        co_await CloseAsync(plugin, onlineEventId);
        co_return false;
    }
    _offline.Store(onlineEventId, answer);
    EventDoneCheck(plugin, *answer);
    co_return true;
}

// The server no longer knows the player's instance.
Engine::Task<> OnlineEventManager::CloseAsync(PluginId plugin, std::string onlineEventId)
{
    _offline.RemoveProgression(onlineEventId);
    const std::int64_t now = _with.Dates.UtcNow().UnixMilliseconds() - 1'000;
    const Instance* known = _events.FindInstance(onlineEventId);
    Instance closed = known ? *known
                            : Instance{.eventId = onlineEventId,
                                       .endsAt = now,
                                       .items = {LeaderboardEntry{.finishedTs = now}},
                                       .place = 1};
    closed.didWin = false;
    closed.endedAt = now;
    _events.Store(onlineEventId, closed);
    co_await _with.RpcHandler.WorldEventService.Close({.id = onlineEventId, .type = plugin});
}

Engine::Task<bool> OnlineEventManager::Claim(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const std::optional<Instance> instance = Status(event);
    if (!instance)
        co_return false;
    const std::string id = *instance->eventId;
    const Result<WorldEventOffer> next = co_await ForSamePlayer(
        _with.User, _with.RpcHandler.WorldEventService.Close({.id = id, .type = plugin}));
    if (next.HasError())
        co_return false;
    _events.Store(id, std::nullopt);
    _events.SaveActivation(id, plugin, next.Value);
    _offline.RemoveProgression(id);
    _with.Tracking.Finished(CodeOf(plugin), id, instance->eventInstanceId.value_or(""),
                            instance->didWin ? 0 : 1, instance->place,
                            std::max<std::int64_t>(GetUserIdScore(*instance, _with.User.UserId()), 0));
    co_return true;
}

// How an instance ended while the player was away.
void OnlineEventManager::TakeResult(const WorldEventFinishedInstanceEntry& result)
{
    const std::string id = result.eventId.value_or("");
    const Instance* known = _events.FindInstance(id);
    if (!known || known->eventInstanceId != result.eventInstanceId)
        return;
    Instance instance{.eventId = result.eventId,
                      .eventInstanceId = result.eventInstanceId,
                      .endsAt = result.endsAt,
                      .endedAt = result.endedAt,
                      .items = result.items,
                      .didWin = result.didWin,
                      .place = result.place};
    const PluginId plugin = GetMapping(id);
    // Both can win a duel.
    const OnlineEventInfo* info = _events.FindInfo(id);
    if (plugin == PluginId::DUEL && result.endedAt != 0 && info &&
        GetUserIdScore(instance, _with.User.UserId()) >= info->numberOfLevels)
        instance.didWin = true;
    _events.Store(id, instance);
    EventDoneCheck(plugin, instance);
}

void OnlineEventManager::EventDoneCheck(PluginId plugin, const Instance& instance)
{
    const bool isOffered =
        std::ranges::find(_events.Infos(), plugin, &OnlineEventInfo::eventIdType) != _events.Infos().end();
    if (isOffered && DoseEventNeedCleanup(instance, _with.Dates.UtcNow()))
        _with.Actions.Add({.OpenEventPopup = FromPlugin(plugin)});
}

PluginId OnlineEventManager::GetMapping(const std::string& onlineEventId) const
{
    for (const auto& [plugin, id] : _session->Active)
        if (id == onlineEventId)
            return plugin;
    const OnlineEventInfo* info = _events.FindInfo(onlineEventId);
    return info ? info->eventIdType : PluginId::DUEL;
}

Instance* OnlineEventManager::FindActive(PluginId plugin) const
{
    if (const auto id = _session->Active.find(plugin); id != _session->Active.end())
        return _events.FindInstance(id->second);
    if (!_session->IsInitialised) // there was no connection yet
        for (const OnlineEventInfo& info : _events.Infos())
            if (info.eventIdType == plugin)
                return _events.FindInstance(info.eventId.value_or(""));
    return nullptr;
}

void OnlineEventManager::ScheduleStarts()
{
    using Core::NotificationScheduler;
    const auto schedule =
        [this](EventId event, void (NotificationScheduler::*remind)(const Engine::DateTime&))
    {
        const std::optional<OnlineEventInfo> info = GetNextAvailableEvent(event);
        if (info && info->startTime > _with.Dates.UtcNow())
            (_with.Notifications.*remind)(info->startTime);
    };
    schedule(EventId::AgilityRace, &NotificationScheduler::ScheduleAgilityRaceStart);
    schedule(EventId::EnduranceRace, &NotificationScheduler::ScheduleEnduranceRaceStart);
    schedule(EventId::Duel, &NotificationScheduler::ScheduleDuelRaceStart);
}

} // namespace Vorsk::Shared
