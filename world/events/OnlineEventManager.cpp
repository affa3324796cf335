/*
 * Keeps the player's part in online events on the device and in step with the server. SetupEvent
 * stores an event's offer, Join the instance the server gives, and Progress, Loose and Claim send
 * what happens to it. When Progress or Loose gets an error, the change can go into the stored
 * instance and an offline queue, which SyncOfflineData replays on a later connection. Three stores
 * hold offers, instances and unsent progress, while the session maps a plugin to its configured
 * and its active event id. Other tasks may change the stores during a wait, so pointers into them
 * are looked up again afterwards.
 */
#include "world/events/OnlineEventManager.h"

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

// After three failed sends, the next visit by ReplayAsync drops the record without asking the
// server.
constexpr std::int32_t maxRetries = 3;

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
    // Whatever has no case of its own counts as a duel, so EventId::None becomes DUEL here, while
    // FromPlugin turns an unlisted plugin into None.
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

// The best first, and of equal ones who was there earlier.
void Rank(std::vector<LeaderboardEntry>& rows)
{
    // Negating the score makes an ascending sort put high scores first. Scores of 5 at time 200, 7
    // at 300 and 5 at 100 come out as 7, then 5 at 100, then 5 at 200.
    std::ranges::stable_sort(
        rows, {}, [](const LeaderboardEntry& row) { return std::pair(-row.score, row.finishedTs); });
}

std::optional<std::string> FindId(const std::map<PluginId, std::string>& ids, PluginId plugin)
{
    const auto found = ids.find(plugin);
    return found == ids.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

// An instance is over when it is won, ended or past its end time. The comparison is strict, so one
// whose endsAt equals now still counts as running.
bool DoseEventNeedCleanup(const Instance& instance, Engine::DateTime now)
{
    return instance.didWin || instance.endedAt != 0 ||
           Engine::DateTime::FromUnixMilliseconds(instance.endsAt) < now;
}

// The -1 tells a player without a row from one with a score of 0.
std::int64_t GetUserIdScore(const Instance& instance, std::int64_t userId)
{
    const auto row = std::ranges::find(instance.items, userId, &LeaderboardEntry::userId);
    return row == instance.items.end() ? -1 : row->score;
}

OnlineEventManager::OnlineEventManager(
    IConnectionHandler& connection, IRPCHandler& rpcHandler, const ICurrentUser& user, IInboxManager& inbox,
    IMutableStorage<std::vector<OnlineEventInfo>>& infos, IMutableStorage<std::vector<Instance>>& instances,
    IMutableStorage<std::vector<OnlineEventOfflineProgress>>& offline, QueuedActionService& actions,
    Dorvik::Events::WorldEvent& tracking, const Core::IDateTimeProvider& dates,
    const Core::SharedEngineCallbacks& engine, const Core::NotificationScheduler& notifications)
    : _connection(connection)
    , _rpcHandler(rpcHandler)
    , _user(user)
    , _inbox(inbox)
    , _infos(infos)
    , _instances(instances)
    , _offline(offline)
    , _actions(actions)
    , _tracking(tracking)
    , _dates(dates)
    , _notifications(notifications)
    , _session(user)
{
    // The stores are loaded before the inbox handler and the focus callback are registered, since
    // both read them.
    LoadOrReset(_infos);
    LoadOrReset(_instances);
    LoadOrReset(_offline);
    _inbox.RegisterHandler<WorldEventFinishedInstanceEntry>(
        [this](const MessageId&, const WorldEventFinishedInstanceEntry& result)
        {
            TakeResult(result);
            return true;
        });
    _focusLost = engine.OnFocusedLost.Connect([this] { ScheduleStarts(); });
}

OnlineEventManager::~OnlineEventManager()
{
    // The handler captures this, so it must not stay registered beyond the object's life.
    _inbox.UnregisterHandler<WorldEventFinishedInstanceEntry>();
}

void OnlineEventManager::Start()
{
    const auto connect = [this] { _tasks.Start(_session->IsInitialised ? SyncOfflineData() : StartAsync()); };
    _connected = _connection.OnConnected.Connect(connect);
    // OnConnected may have been raised before the subscription, so a connection that already
    // exists is handled here.
    if (_connection.IsConnected())
        connect();
}

// Brings what the device remembers up to date.
Engine::Task<> OnlineEventManager::StartAsync()
{
    // The flag is set before the first wait, so only the first caller does the work. A second one
    // returns at once, possibly while the first is still synchronising.
    if (std::exchange(_session->IsInitialised, true))
        co_return;
    const std::int64_t player = _user.UserId();
    // An info whose instance is stored was joined earlier, so its id becomes the active one of its
    // plugin again.
    for (const OnlineEventInfo& info : _infos.Data())
        if (FindInstance(info.eventId.value_or("")))
            _session->Active[info.eventIdType] = *info.eventId;
    // Unsent progress goes first. Otherwise the server's status, which doesn't include it yet,
    // would overwrite the stored scores in the loop below.
    co_await SyncOfflineData();
    // Runs over a copy, because Store changes the vector and other tasks may do so during the
    // wait.
    for (const Instance& stored : std::vector(_instances.Data()))
    {
        const std::string id = stored.eventId.value_or("");
        std::optional<Instance> instance = co_await SynchroniseAsync(id);
        // If the player has changed during the wait, the answer belongs to the former one and must
        // not be stored.
        if (player != _user.UserId())
            co_return;
        Store(id, std::move(instance));
    }
}

// Decides what is stored for the event from now on; nullopt makes StartAsync delete it. An
// instance from the server wins, and after an error the known one stays.
Engine::Task<std::optional<Instance>> OnlineEventManager::SynchroniseAsync(std::string onlineEventId)
{
    const OnlineEventInfo* info = FindInfo(onlineEventId);
    if (!info)
        co_return std::nullopt;
    const WorldEventConfigId event{.id = onlineEventId, .type = info->eventIdType};
    Result<Instance> answer = co_await _rpcHandler.WorldEventService.Status(event);
    if (!answer.HasError() && answer.Value)
        co_return std::move(answer.Value);
    // The server forgets an instance that is over, but the player hasn't seen the end.
    const Instance* known = FindInstance(onlineEventId);
    const bool isKept = known && (answer.HasError() || known->didWin || known->endedAt != 0);
    co_return isKept ? std::optional(*known) : std::nullopt;
}

// True doesn't promise that the event is on offer: an answer without an offer makes SaveActivation
// erase the info, and GetNextAvailableEvent then finds nothing. With an instance already stored,
// the server isn't asked for an offer.
Engine::Task<bool> OnlineEventManager::SetupEvent(EventId event, std::string onlineEventId)
{
    co_await StartAsync();
    const PluginId plugin = ToPlugin(event);
    _session->Configured.emplace(plugin, onlineEventId);
    if (const Instance* instance = FindInstance(onlineEventId))
    {
        EventDoneCheck(plugin, *instance);
        co_return true;
    }
    const Result<WorldEventOffer> offer = co_await ForSamePlayer(
        _user, _rpcHandler.WorldEventService.Get({.id = onlineEventId, .type = plugin}));
    if (offer.HasError())
        co_return false;
    SaveActivation(onlineEventId, plugin, offer.Value);
    co_return true;
}

void OnlineEventManager::TeardownEvent(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const auto isOfPlugin = [&](const std::string& onlineEventId)
    { return GetMapping(onlineEventId) == plugin; };
    // Instances and offline records go first, because isOfPlugin needs the infos and the active
    // ids to map them. With those already erased, GetMapping would answer DUEL for this plugin's
    // ids.
    std::erase_if(_instances.Data(),
                  [&](const Instance& instance) { return isOfPlugin(instance.eventId.value_or("")); });
    std::erase_if(_offline.Data(), [&](const OnlineEventOfflineProgress& progress)
                  { return isOfPlugin(progress.OnlineEventId.value_or("")); });
    std::erase_if(_infos.Data(), [&](const OnlineEventInfo& info) { return info.eventIdType == plugin; });
    _session->Configured.erase(plugin);
    _session->Active.erase(plugin);
    _infos.Save();
    _instances.Save();
    _offline.Save();
}

// Goes by the configured id, so an offer can be read before the player joins. Status goes by the
// active id and needs a stored instance.
std::optional<OnlineEventInfo> OnlineEventManager::GetNextAvailableEvent(EventId event) const
{
    const std::optional<std::string> id = FindId(_session->Configured, ToPlugin(event));
    const OnlineEventInfo* info = id ? FindInfo(*id) : nullptr;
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

Engine::Task<std::optional<Instance>> OnlineEventManager::Join(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const std::optional<std::string> id = FindId(_session->Configured, plugin);
    if (!id)
        co_return std::nullopt;
    // A failed join leaves this entry behind, but FindActive also needs a stored instance, so
    // Status still returns nothing for an id that has none.
    _session->Active[plugin] = *id;
    if (!FindInfo(*id))
        co_return std::nullopt;
    const Result<Instance> answer =
        co_await ForSamePlayer(_user, _rpcHandler.WorldEventService.Join({.id = *id, .type = plugin}));
    // Looked up after the wait, as the info may have been erased or moved meanwhile. It stays
    // valid over Store below, which changes only the instances.
    OnlineEventInfo* info = FindInfo(*id);
    if (answer.HasError() || !answer.Value || !info)
        co_return std::nullopt;
    info->eventInstanceId = answer.Value->eventInstanceId;
    _infos.Save();
    Store(*id, answer.Value);
    _tracking.Join2(CodeOf(plugin), *id, answer.Value->eventInstanceId.value_or(""), info->tier);
    // Returns the stored instance and not the answer, because Store has ranked its rows and filled
    // in its id.
    co_return *FindInstance(*id);
}

Engine::Task<bool> OnlineEventManager::Progress(EventId event, std::int32_t score)
{
    const PluginId plugin = ToPlugin(event);
    const Instance* instance = FindActive(plugin);
    if (!instance)
        co_return false;
    // Copied, because the instance pointer may no longer be valid after the wait. The optional
    // holds a value, since FindActive found the instance by this id.
    const std::string id = *instance->eventId;
    const Result<Instance> answer = co_await ForSamePlayer(
        _user, _rpcHandler.WorldEventService.Progress({.eventId = id, .type = plugin, .count = score}));
    // A step kept offline is not tracked here; ReplayAsync reports it once the server has taken
    // it. An answer without an instance is no error and closes the event in TakeAnswerAsync.
    if (answer.HasError())
        co_return ProgressOffline(plugin, id, score);
    if (!co_await TakeAnswerAsync(plugin, id, answer.Value))
        co_return false;
    _tracking.Score(CodeOf(plugin), id, answer.Value->eventInstanceId.value_or(""), score);
    co_return true;
}

Engine::Task<bool> OnlineEventManager::Loose(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    const Instance* instance = FindActive(plugin);
    if (!instance)
        co_return false;
    const std::string id = *instance->eventId;
    const Result<Instance> answer =
        co_await ForSamePlayer(_user, _rpcHandler.WorldEventService.Loose({.id = id, .type = plugin}));
    if (answer.HasError())
        co_return LooseOffline(plugin, id);
    co_return co_await TakeAnswerAsync(plugin, id, answer.Value);
}

Engine::Task<bool> OnlineEventManager::TakeAnswerAsync(PluginId plugin, std::string onlineEventId,
                                                       std::optional<Instance> answer)
{
    if (!answer)
    {
        co_await CloseAsync(plugin, onlineEventId);
        co_return false;
    }
    Store(onlineEventId, answer);
    EventDoneCheck(plugin, *answer);
    co_return true;
}

// The server no longer knows the player's instance.
Engine::Task<> OnlineEventManager::CloseAsync(PluginId plugin, std::string onlineEventId)
{
    // Dropped first, so that no replay is left for an instance that is being closed.
    RemoveProgression(onlineEventId);
    // One second back makes the new instance below count as past its end at once, where an endsAt
    // equal to now would still count as running.
    const std::int64_t now = _dates.UtcNow().UnixMilliseconds() - 1'000;
    const Instance* known = FindInstance(onlineEventId);
    // A known instance keeps its rows and place; if none is stored, a minimal one with a single
    // row is built. Either is stored as ended and not won, and stays until it is claimed or
    // replaced.
    Instance closed = known ? *known
                            : Instance{.eventId = onlineEventId,
                                       .endsAt = now,
                                       .items = {LeaderboardEntry{.finishedTs = now}},
                                       .place = 1};
    closed.didWin = false;
    closed.endedAt = now;
    Store(onlineEventId, closed);
    co_await _rpcHandler.WorldEventService.Close({.id = onlineEventId, .type = plugin});
}

Engine::Task<bool> OnlineEventManager::Claim(EventId event)
{
    const PluginId plugin = ToPlugin(event);
    // Status returns a copy, which the tracking below still needs after Store has erased the
    // original.
    const std::optional<Instance> instance = Status(event);
    if (!instance)
        co_return false;
    const std::string id = *instance->eventId;
    const Result<WorldEventOffer> next =
        co_await ForSamePlayer(_user, _rpcHandler.WorldEventService.Close({.id = id, .type = plugin}));
    // Nothing has been changed up to here, so a failed claim can be repeated.
    if (next.HasError())
        co_return false;
    Store(id, std::nullopt);
    // The answer to Close is the next offer under the same id. If there is none, the info is
    // erased as well.
    SaveActivation(id, plugin, next.Value);
    RemoveProgression(id);
    // A win is reported as 0 and anything else as 1. A missing row, -1 from GetUserIdScore, is
    // reported as a score of 0.
    _tracking.Finished(CodeOf(plugin), id, instance->eventInstanceId.value_or(""), instance->didWin ? 0 : 1,
                       instance->place, std::max<std::int64_t>(GetUserIdScore(*instance, _user.UserId()), 0));
    co_return true;
}

// How an instance ended while the player was away.
void OnlineEventManager::TakeResult(const WorldEventFinishedInstanceEntry& result)
{
    const std::string id = result.eventId.value_or("");
    const Instance* known = FindInstance(id);
    // A result for another instance of the same event is ignored, or a late message about an
    // earlier one would overwrite the one being played.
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
    const OnlineEventInfo* info = FindInfo(id);
    // With a goal of 5 levels, a player whose row shows 5 has won even if the result says
    // otherwise; with 4 the result stands.
    if (plugin == PluginId::DUEL && result.endedAt != 0 && info &&
        GetUserIdScore(instance, _user.UserId()) >= info->numberOfLevels)
        instance.didWin = true;
    Store(id, instance);
    EventDoneCheck(plugin, instance);
}

// Queues a popup for an instance that is over, but only while an info of its plugin is stored, so
// none is added for an event that has been torn down.
void OnlineEventManager::EventDoneCheck(PluginId plugin, const Instance& instance)
{
    const bool isOffered =
        std::ranges::find(_infos.Data(), plugin, &OnlineEventInfo::eventIdType) != _infos.Data().end();
    if (isOffered && DoseEventNeedCleanup(instance, _dates.UtcNow()))
        _actions.Add({.OpenEventPopup = FromPlugin(plugin)});
}

// An id found neither among the active ones nor in the infos counts as a duel, so tearing down the
// duel also removes such leftovers.
PluginId OnlineEventManager::GetMapping(const std::string& onlineEventId) const
{
    for (const auto& [plugin, id] : _session->Active)
        if (id == onlineEventId)
            return plugin;
    const OnlineEventInfo* info = FindInfo(onlineEventId);
    return info ? info->eventIdType : PluginId::DUEL;
}

// The pointer leads into the store's vector and holds until that is added to or erased from. An
// info without an id matches no text, not even an empty one.
OnlineEventInfo* OnlineEventManager::FindInfo(const std::string& onlineEventId) const
{
    const auto info = std::ranges::find(_infos.Data(), onlineEventId, &OnlineEventInfo::eventId);
    return info == _infos.Data().end() ? nullptr : &*info;
}

Instance* OnlineEventManager::FindActive(PluginId plugin) const
{
    const auto id = _session->Active.find(plugin);
    return id == _session->Active.end() ? nullptr : FindInstance(id->second);
}

Instance* OnlineEventManager::FindInstance(const std::string& onlineEventId) const
{
    const auto instance = std::ranges::find(_instances.Data(), onlineEventId, &Instance::eventId);
    return instance == _instances.Data().end() ? nullptr : &*instance;
}

LeaderboardEntry* OnlineEventManager::FindOwnRow(Instance& instance) const
{
    const auto row = std::ranges::find(instance.items, _user.UserId(), &LeaderboardEntry::userId);
    return row == instance.items.end() ? nullptr : &*row;
}

// The record is assigned as a whole, so eventInstanceId falls back to its default until Join sets
// it. An info already stored for the id is overwritten in place, which keeps it to one per id.
void OnlineEventManager::SaveActivation(const std::string& onlineEventId, PluginId plugin,
                                        const std::optional<WorldEventOffer>& offer)
{
    OnlineEventInfo* info = FindInfo(onlineEventId);
    if (!offer)
        std::erase_if(_infos.Data(),
                      [&](const OnlineEventInfo& old) { return old.eventId == onlineEventId; });
    else
        (info ? *info : _infos.Data().emplace_back()) = {
            .eventId = onlineEventId,
            .eventIdType = plugin,
            .startTime = Engine::DateTime::FromUnixMilliseconds(offer->startTime),
            .eventEndTime = Engine::DateTime::FromUnixMilliseconds(offer->endTime),
            .isActive = true,
            .tier = static_cast<std::int32_t>(offer->tier),
            .numberOfLevels = static_cast<std::int32_t>(offer->goalNumberOfLevels)};
    _infos.Save();
}

void OnlineEventManager::Store(const std::string& onlineEventId, std::optional<Instance> instance)
{
    Instance* known = FindInstance(onlineEventId);
    if (!instance)
        std::erase_if(_instances.Data(), [&](const Instance& old) { return old.eventId == onlineEventId; });
    else
    {
        // Set here whatever the answer holds, since FindInstance searches by this field.
        instance->eventId = onlineEventId;
        Rank(instance->items);
        (known ? *known : _instances.Data().emplace_back()) = *std::move(instance);
    }
    _instances.Save();
}

// The last step is the server's: it decides who has won.
bool OnlineEventManager::ProgressOffline(PluginId plugin, const std::string& onlineEventId,
                                         std::int32_t score)
{
    Instance* instance = FindInstance(onlineEventId);
    const OnlineEventInfo* info = FindInfo(onlineEventId);
    LeaderboardEntry* row = instance ? FindOwnRow(*instance) : nullptr;
    // With a goal of 10 and a score of 7, a step of 2 gives 9 and is kept, while a step of 3
    // reaches 10 and is refused with nothing changed. Without an info or a row of the player there
    // is no goal or score to check, so that is refused too.
    if (!info || !row || row->score + score >= info->numberOfLevels)
        return false;
    // This may add to the offline queue, but row points into the instances and stays valid.
    GetOfflineProgress(plugin, *instance).ProgressCount += score;
    row->score += score;
    _offline.Save();
    _instances.Save();
    return true;
}

bool OnlineEventManager::LooseOffline(PluginId plugin, const std::string& onlineEventId)
{
    Instance* instance = FindInstance(onlineEventId);
    const OnlineEventInfo* info = FindInfo(onlineEventId);
    LeaderboardEntry* row = instance ? FindOwnRow(*instance) : nullptr;
    if (!info || !row || row->score >= info->numberOfLevels)
        return false;
    // Ends the instance on the device at once: the non-zero endedAt makes DoseEventNeedCleanup
    // true before the server knows of the loss.
    row->active = false;
    row->finishedTs = _dates.UtcNow().UnixMilliseconds();
    instance->endedAt = row->finishedTs;
    instance->didWin = false;
    GetOfflineProgress(plugin, *instance).DidLoose = true;
    _offline.Save();
    _instances.Save();
    return true;
}

// An event id has one record in which steps add up: 2 and then 3 are replayed as a single count of
// 5. The instance id is noted so that ReplayAsync can tell when another instance has taken its
// place.
OnlineEventOfflineProgress& OnlineEventManager::GetOfflineProgress(PluginId plugin, const Instance& instance)
{
    std::vector<OnlineEventOfflineProgress>& queue = _offline.Data();
    const std::string id = instance.eventId.value_or("");
    const auto known = std::ranges::find(queue, id, &OnlineEventOfflineProgress::OnlineEventId);
    if (known != queue.end())
        return *known;
    return queue.emplace_back(OnlineEventOfflineProgress{
        .OnlineEventId = id, .EventInstanceId = instance.eventInstanceId, .PluginId = plugin});
}

void OnlineEventManager::RemoveProgression(const std::string& onlineEventId)
{
    const auto removed = std::erase_if(_offline.Data(), [&](const OnlineEventOfflineProgress& progress)
                                       { return progress.OnlineEventId == onlineEventId; });
    if (removed > 0)
        _offline.Save();
}

// One at a time, or the same would be sent twice.
Engine::Task<> OnlineEventManager::SyncOfflineData()
{
    // A second caller waits for the running replay to end, since StartAsync must not ask for the
    // status before that.
    if (_isReplaying)
    {
        co_await _replayed;
        co_return;
    }
    _isReplaying = true;
    // The front record is passed as a copy, because the queue may change during the wait. True
    // means going on with whatever is in front now, which can be the same record with a rest;
    // false leaves the queue for a later sync.
    while (!_offline.Data().empty() && co_await ReplayAsync(_offline.Data().front()))
    {
    }
    _isReplaying = false;
    _replayed.Raise();
}

// Sends what a record holds now, and leaves what is added meanwhile. False when the server can't be asked.
Engine::Task<bool> OnlineEventManager::ReplayAsync(OnlineEventOfflineProgress progress)
{
    const std::string id = progress.OnlineEventId.value_or("");
    const Instance* instance = FindInstance(id);
    if (!instance || instance->eventInstanceId != progress.EventInstanceId || progress.Retries >= maxRetries)
    {
        RemoveProgression(id);
        co_return true;
    }

    const WorldEventService& service = _rpcHandler.WorldEventService;
    const WorldEventConfigId event{.id = id, .type = progress.PluginId};
    // A loss outranks a count: once DidLoose is set, only the loss is sent. A record with neither
    // just asks for the status.
    const bool hasCount = !progress.DidLoose && progress.ProgressCount > 0;
    const Result<Instance> answer = co_await ForSamePlayer(
        _user, progress.DidLoose ? service.Loose(event)
               : hasCount
                   ? service.Progress({.eventId = id, .type = event.type, .count = progress.ProgressCount})
                   : service.Status(event));

    std::vector<OnlineEventOfflineProgress>& queue = _offline.Data();
    // Searched again, because the queue may have moved or lost this record during the wait.
    const auto record = std::ranges::find(queue, id, &OnlineEventOfflineProgress::OnlineEventId);
    if (answer.HasError())
    {
        // Only a failed send counts towards maxRetries; a failed status request doesn't.
        if (record != queue.end() && (progress.DidLoose || hasCount))
            ++record->Retries;
        _offline.Save();
        co_return false;
    }
    // An answer without an instance deletes the stored one only after a plain status request.
    // After a sent count or loss, the stored one is kept.
    if (answer.Value || !(progress.DidLoose || hasCount))
        Store(id, answer.Value);
    if (answer.Value && hasCount)
        _tracking.Score(CodeOf(event.type), id, progress.EventInstanceId.value_or(""),
                        progress.ProgressCount);
    if (record == queue.end())
        co_return true;
    // Takes off just what was sent. If 3 were sent and 2 more came in during the wait, 5 - 3 = 2
    // stay for the next round.
    record->ProgressCount -= progress.ProgressCount;
    // A loss noted during the wait keeps the record even at a count of 0, as it still has to be
    // sent.
    if (progress.DidLoose || (record->ProgressCount <= 0 && !record->DidLoose))
        queue.erase(record);
    _offline.Save();
    co_return true;
}

void OnlineEventManager::ScheduleStarts()
{
    using Core::NotificationScheduler;
    const auto schedule =
        [this](EventId event, void (NotificationScheduler::*remind)(const Engine::DateTime&) const)
    {
        const std::optional<OnlineEventInfo> info = GetNextAvailableEvent(event);
        // A start that has already passed gets no reminder, nor does an event without a configured
        // offer.
        if (info && info->startTime > _dates.UtcNow())
            (_notifications.*remind)(info->startTime);
    };
    schedule(EventId::AgilityRace, &NotificationScheduler::ScheduleAgilityRaceStart);
    schedule(EventId::EnduranceRace, &NotificationScheduler::ScheduleEnduranceRaceStart);
    schedule(EventId::Duel, &NotificationScheduler::ScheduleDuelRaceStart);
}

} // namespace Vorsk::Shared
