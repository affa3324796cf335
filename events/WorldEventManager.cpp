/*
 * Keeps the list of events the player takes part in, from joining through rewards to removal. The
 * time since Core::gameEpoch is cut into rounds of fixed length, and the round number decides
 * whose turn it is. UpdateParticipations removes and joins, Collect raises the reward level, and
 * FixedTick announces an end. They share the one vector in _storage, so a pointer from FindStored
 * or Find lasts only until an entry is added or removed. Find hides the nurture event while
 * EndOfContent is stored; FindStored does not.
 */
#include "events/WorldEventManager.h"

#include "core/DateTimeProvider.h"
#include "core/LostTime.h"
#include "engine/base/Record.h"
#include "events/CollectEvents.h"
#include "events/EventIdExtensions.h"
#include "levels/FeatureUnlockManager.h"

#include <algorithm>
#include <chrono>
#include <ranges>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using Online::EventId;

namespace
{

using TimeSpan = Engine::DateTime::Duration;

// Events that take turns.
struct WorldEventConfig
{
    std::vector<EventId> Ids;
    TimeSpan RotationInterval;
    TimeSpan RotationPadding = {}; // a pause after each round
    bool AutoJoin = true;

    TimeSpan PaddedRotationInterval() const { return RotationInterval + RotationPadding; }
    // The division cuts towards zero, so a time shortly before the epoch also gives round 0.
    // TryJoin therefore checks for negative time itself.
    std::int64_t RoundAt(TimeSpan time) const { return time / PaddedRotationInterval(); }
    bool IsTurnOf(EventId event, std::int64_t round) const
    {
        // The sign is checked first, as a negative round would turn into a huge index. Ids must
        // not be empty. With two events, round 5 gives 5 % 2 = 1, the second one.
        return round >= 0 && Ids[static_cast<std::size_t>(round) % Ids.size()] == event;
    }
};

std::vector<EventId> TurnsOfCollectEvents()
{
    std::vector<EventId> turns;
    std::ranges::transform(CollectEvents(), std::back_inserter(turns), &CollectEvent::Id);
    return turns;
}

// Built during static initialization, so CollectEvents() must already answer then. An event
// belongs in one entry only, since FindRotation stops at the first that holds it.
const std::vector<WorldEventConfig> rotations = {
    {.Ids = TurnsOfCollectEvents(), .RotationInterval = std::chrono::hours(48)},
    {.Ids = {EventId::Nurture}, .RotationInterval = std::chrono::hours(24)},
    // Whoever runs these ends them. Their time only has to be long enough.
    {.Ids = {EventId::Duel}, .RotationInterval = std::chrono::days(2000), .AutoJoin = false},
    {.Ids = {EventId::EndOfContent}, .RotationInterval = std::chrono::days(2000), .AutoJoin = false}};

const WorldEventConfig* FindRotation(EventId event)
{
    const auto rotation =
        std::ranges::find_if(rotations, [event](const WorldEventConfig& config)
                             { return std::ranges::find(config.Ids, event) != config.Ids.end(); });
    return rotation == rotations.end() ? nullptr : &*rotation;
}

} // namespace

WorldEventManager::WorldEventManager(IMutableStorage<std::vector<EventParticipation>>& storage,
                                     const Core::IDateTimeProvider& dates,
                                     const IFeatureUnlockManager& features,
                                     const RewardDataController& rewards)
    : _storage(storage)
    , _dates(dates)
    , _features(features)
    , _rewards(rewards)
{
    LoadOrReset(_storage);
    CorrectFaultyRewardLevels();
}

// The ladders may have changed with a new version.
void WorldEventManager::CorrectFaultyRewardLevels()
{
    bool isChanged = false;
    for (EventParticipation& participation : _storage.Data())
    {
        const std::optional<WorldEvent> event = GetWorldEvent(participation.WorldEventId);
        if (!event)
            continue;
        // Events without rewards have no targets. The lower bound of 0 keeps their last level from
        // becoming -1.
        const auto last = std::max(static_cast<std::int32_t>(event->Targets().size()) - 1, 0);
        std::int32_t level = event->CalculateRewardLevel(participation.NumCollected);
        // A result past the last index can't be stored, so the old level stays, cut to the ladder.
        // With 5 targets last is 4: a result of 5 and a stored 7 give 4.
        if (level > last)
            level = std::min(participation.RewardLevel, last);
        isChanged |= std::exchange(participation.RewardLevel, level) != level;
    }
    if (isChanged)
        _storage.Save();
}

void WorldEventManager::UpdateParticipations()
{
    if (Core::HasLostTime(_dates))
        return;
    // An end may lie at most one interval ahead: a nurture event with 30 hours to go is cut to 24.
    // Ends set by MoveEnd are held to this limit, too.
    const Engine::DateTime now = _dates.UtcNow();
    // A clock that was set back must not hold the next ones up.
    for (EventParticipation& participation : _storage.Data())
        if (const WorldEventConfig* rotation = FindRotation(participation.WorldEventId))
            participation.End = std::min(participation.End, now + rotation->RotationInterval);
    // GetParticipation returns a copy, so CleanUpEvent can erase from the stored vector during the
    // loop.
    for (const EventParticipation& participation : GetParticipation())
    {
        const std::optional<WorldEvent> event = GetWorldEvent(participation.WorldEventId);
        // An entry without rules goes at once. Of the others only the collect events have
        // AutoCleanUp set; the rest stay after their end.
        if (!event || (participation.End <= now && event->AutoCleanUp()))
            CleanUpEvent(participation.WorldEventId);
    }

    // Joining follows the removal so that an event just removed can enter its new round in the
    // same call. Find would report a hidden nurture event as missing, and it would be joined
    // twice.
    for (const WorldEventConfig& rotation : rotations)
        for (const EventId event : rotation.Ids)
            if (!FindStored(event) && rotation.AutoJoin && _features.HasUnlocked(ToFeatureId(event), false))
                TryJoinEvent(event);
    _storage.Save();
}

bool WorldEventManager::TryJoin(EventId event, std::optional<Engine::DateTime> end)
{
    const WorldEventConfig* rotation = FindRotation(event);
    if (!rotation || !_features.IsFeatureEnabled(ToFeatureId(event)))
        return false;
    const TimeSpan elapsed = _dates.UtcNow() - Core::gameEpoch;
    const std::int64_t round = rotation->RoundAt(elapsed);
    // The end leaves out the pause. With 48 hours and a padding of 12, round 1 runs from hour 60
    // to hour 108. Until hour 120 RoundAt still answers 1, so the comparison with roundEnd is what
    // refuses a join in the pause.
    const TimeSpan roundEnd = rotation->RotationInterval + round * rotation->PaddedRotationInterval();
    if (elapsed < TimeSpan() || elapsed > roundEnd || !rotation->IsTurnOf(event, round))
        return false;
    _storage.Data().push_back({.WorldEventId = event,
                               .Name = std::string(Engine::EnumName(event)) + std::to_string(round),
                               .End = end.value_or(Core::gameEpoch + roundEnd)});
    return true;
}

std::optional<Engine::DateTime> WorldEventManager::FetchNextEventStart(EventId event) const
{
    const WorldEventConfig* rotation = FindRotation(event);
    if (!rotation)
        return std::nullopt;
    // The search begins after the current round, so an event whose turn it is now gets its
    // following start. With three events and round 7, the first one is found at round 9, as 9 % 3
    // = 0.
    std::int64_t round = rotation->RoundAt(_dates.UtcNow() - Core::gameEpoch) + 1;
    while (!rotation->IsTurnOf(event, round))
        ++round;
    return Core::gameEpoch + round * rotation->PaddedRotationInterval();
}

std::vector<Reward> WorldEventManager::Collect(EventId event, std::int32_t value, bool autoCollectRewards)
{
    std::vector<Reward> reached;
    EventParticipation* const participation = Find(event);
    const std::optional<WorldEvent> rules = GetWorldEvent(event);
    // A finished event takes no more. Its level stays at the last one, so without this check the
    // last reward would be given again.
    if (!participation || participation->Finished || !rules)
        return reached;

    participation->NumCollected += value;
    const std::int32_t complete = rules->CalculateRewardLevel(participation->NumCollected);
    const auto last = static_cast<std::int32_t>(rules->Targets().size()) - 1;
    // Each level passed is paid, even several at once. With 3 targets, a level of 1 and complete
    // at 3, rewards 1 and 2 are given; then Finished is true and the level stays 2, a valid index.
    for (std::int32_t level = participation->RewardLevel; level < complete; ++level)
    {
        reached.push_back(_rewards.GetReward(rules->RewardStructure()[static_cast<std::size_t>(level)]));
        participation->Finished = level == last;
        participation->RewardLevel = std::min(level + 1, last);
    }
    if (autoCollectRewards)
        CollectedRewards.insert(CollectedRewards.end(), reached.begin(), reached.end());
    return reached;
}

std::vector<EventParticipation> WorldEventManager::GetParticipation() const
{
    std::vector<EventParticipation> participations = _storage.Data();
    if (FindStored(EventId::EndOfContent))
        std::erase_if(participations, [](const EventParticipation& participation)
                      { return participation.WorldEventId == EventId::Nurture; });
    return participations;
}

EventParticipation* WorldEventManager::Find(EventId event) const
{
    return event == EventId::Nurture && FindStored(EventId::EndOfContent) ? nullptr : FindStored(event);
}

EventParticipation* WorldEventManager::FindStored(EventId event) const
{
    std::vector<EventParticipation>& stored = _storage.Data();
    const auto found = std::ranges::find(stored, event, &EventParticipation::WorldEventId);
    return found == stored.end() ? nullptr : &*found;
}

std::optional<EventParticipation> WorldEventManager::FindParticipation(EventId event) const
{
    const EventParticipation* participation = Find(event);
    return participation ? std::optional(*participation) : std::nullopt;
}

bool WorldEventManager::IsEventFinished(EventId event) const
{
    // Unlike IsOver, this is false for a nurture event hidden by the show.
    return Find(event) && IsOver(event);
}

bool WorldEventManager::IsOver(EventId event) const
{
    const EventParticipation* participation = FindStored(event);
    return participation && participation->End <= _dates.UtcNow();
}

std::optional<WorldEventState> WorldEventManager::GetWorldEventState(EventId event) const
{
    const EventParticipation* participation = Find(event);
    std::optional<WorldEvent> rules = GetWorldEvent(event);
    if (!participation || !rules)
        return std::nullopt;
    return WorldEventState(*participation, *std::move(rules));
}

std::optional<WorldEvent> WorldEventManager::GetWorldEvent(EventId event) const
{
    const auto make = [&](const std::vector<OvrinPayoutId>& rewards, bool autoCleanUp = false)
    { return WorldEvent(event, rewards, _rewards.GetTargets(rewards), autoCleanUp); };
    switch (event)
    {
    case EventId::HatOfPossibility:
    case EventId::BombBlast:
        return make(FindCollectEvent(event)->Ladder(), true);
    case EventId::Nurture:
        return make(RewardStructure::PetSave());
    case EventId::Duel:
        return make(RewardStructure::DuelPayout());
    case EventId::EndOfContent:
        return make(RewardStructure::EndOfContentReward());
    case EventId::AgilityRace:
    case EventId::EnduranceRace:
    case EventId::DailyMissions:
        return make({});
    case EventId::PetPlaytime:
    case EventId::None:
        break;
    }
    return std::nullopt;
}

std::int32_t WorldEventManager::CalculateRewardLevel(EventId event, std::int32_t totalCollected) const
{
    const std::optional<WorldEvent> rules = GetWorldEvent(event);
    return rules ? rules->CalculateRewardLevel(totalCollected) : 0;
}

Switcher::GridItemTypeColor WorldEventManager::GetCollectionKey(EventId event)
{
    using namespace Switcher;
    const CollectEvent* collected = FindCollectEvent(event);
    return collected ? collected->Item : GridItemTypeColor{GridItemType::None, GridColor::None};
}

void WorldEventManager::SeenPopup(EventId event)
{
    if (EventParticipation* participation = Find(event))
    {
        participation->SeenPopup = true;
        _storage.Save();
    }
}

void WorldEventManager::MoveEnd(EventId event, Engine::DateTime end)
{
    EventParticipation* participation = Find(event);
    // An unchanged end returns early, since clearing DoneCallbackGiven below makes FixedTick
    // announce the end again.
    if (!participation || participation->End == end)
        return;
    participation->End = end;
    participation->DoneCallbackGiven = false;
    _storage.Save();
}

bool WorldEventManager::CleanUpEvent(EventId event)
{
    const auto removed = std::erase_if(_storage.Data(), [event](const EventParticipation& participation)
                                       { return participation.WorldEventId == event; });
    if (removed > 0)
        _storage.Save();
    return removed > 0;
}

void WorldEventManager::ResetAll()
{
    _storage.Data().clear();
    _storage.Save();
}

void WorldEventManager::FixedTick()
{
    const Engine::DateTime now = _dates.UtcNow();
    std::vector<EventParticipation>& stored = _storage.Data();
    // An index is used because a handler that changes the vector would break iterators. The flag
    // is set before the event is raised, so a MoveEnd in the handler can clear it again. A copy is
    // passed because the handler may remove the entry.
    for (std::size_t i = 0; i < stored.size(); ++i) // a handler may end or join one
        if (stored[i].End < now && !std::exchange(stored[i].DoneCallbackGiven, true))
            OnParticipationEndReached.Raise(EventParticipation(stored[i]));
}

} // namespace Vorsk::Shared
