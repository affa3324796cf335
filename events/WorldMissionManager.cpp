/*
 * Draws the missions of a day, counts won levels for them and keeps the weekly score. Open
 * replaces an expired week or day, Collected adds what a level brought, and a claim is made of
 * SetMissionToClaimed and AppendWeeklyCollection. A stored mission holds only its progress and an
 * index into AllWorldMissions(). Other methods use this index unchecked, so Open, which draws anew
 * when an index is unknown, has to run first.
 */
#include "events/WorldMissionManager.h"

#include "core/DateTimeProvider.h"
#include "core/LostTime.h"
#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"
#include "core/WeightedRandom.h"
#include "economy/GameToWorldContext.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared
{

using Switcher::GridColor;
using WorldMissionStructure::AllWorldMissions;
using WorldMissionStructure::WeeklyRewardMissions;

namespace
{

using namespace std::chrono_literals;

const WorldMissionData& DataOf(const MissionParticipationData& mission)
{
    return AllWorldMissions()[static_cast<std::size_t>(mission.worldMissionIndex)];
}

bool IsKnown(const MissionParticipationData& mission)
{
    // The index is -1 by default, and a stored one may lie past the end of a list that became
    // shorter.
    return mission.worldMissionIndex >= 0 &&
           mission.worldMissionIndex < static_cast<std::int32_t>(AllWorldMissions().size());
}

bool IsDone(const MissionParticipationData& mission)
{
    return mission.currentCollected >= DataOf(mission).GoalCollection;
}

Engine::DateTime NextMidnight(Engine::DateTime now)
{
    return Engine::DateTime(now.Date(), {}) + 24h;
}

// The one after today.
Engine::DateTime NextSunday(Engine::DateTime now)
{
    const Engine::DateTime tomorrow = NextMidnight(now);
    // The difference of two weekdays is 0 to 6 days, so the week ends when Sunday begins. On a
    // Saturday tomorrow is Sunday and 0 days are added; on a Sunday tomorrow is Monday and 6 are
    // added.
    return tomorrow + (std::chrono::Sunday - std::chrono::weekday(std::chrono::sys_days(tomorrow.Date())));
}

template <class Map>
std::int32_t CountOf(const Map& counts, typename Map::key_type key)
{
    const auto found = counts.find(key);
    return found == counts.end() ? 0 : found->second;
}

// What has no colour of its own may have taken on that of a piece: a colour bomb does.
bool HasColor(GridColor color, const MissionObjectiveConfig& objective)
{
    // Accepts the values before None, so the order of the enum matters here.
    if (objective.gridColor == GridColor::AllColors)
        return color < GridColor::None;
    return objective.gridColor == GridColor::None || color == objective.gridColor;
}

std::int32_t CountItems(const GameToWorldContext& level, const MissionObjectiveConfig& objective)
{
    std::int32_t count = 0;
    for (const auto& [item, collected] : level.CollectedItems)
        if (item.Type == objective.gridType && HasColor(item.Color, objective))
            count += collected;
    return count;
}

std::int32_t CountCombos(const GameToWorldContext& level, const MissionObjectiveConfig& objective)
{
    if (objective.comboType != Switcher::PowerUpComboType::AnyCombo)
        return CountOf(level.BoosterMergeCreated, objective.comboType);
    std::int32_t count = 0;
    for (const auto& [combo, made] : level.BoosterMergeCreated)
        count += made;
    return count;
}

// What the level adds to a mission.
std::int32_t Count(const WorldMissionData& mission, const GameToWorldContext& level)
{
    // Objectives add up: 3 horizontal and 2 vertical line blasts give 5. Without objectives the
    // sum is 0, so a mission of a kind that uses this needs at least one.
    const auto sum = [&](auto count)
    {
        std::int32_t total = 0;
        for (const MissionObjectiveConfig& objective : mission.MissionConfigs)
            total += count(objective);
        return total;
    };
    switch (mission.CollectionType)
    {
    case MissionCollectionType::NormalCollection:
        return sum([&](const auto& objective) { return CountItems(level, objective); });
    case MissionCollectionType::CreateBoosterCollection:
        return sum([&](const auto& objective) { return CountOf(level.BoostersCreated, objective.gridType); });
    case MissionCollectionType::PetCollection:
        return level.SaveLureTarget ? 1 : 0;
    case MissionCollectionType::LevelCompleteCollection:
        // The first objective's goal is the least number of moves left. With a goal of 5, a level
        // with 4 left adds nothing and one with 5 left adds 1. Without objectives every level
        // counts.
        return mission.MissionConfigs.empty() || level.MovesLeft >= mission.MissionConfigs[0].goal ? 1 : 0;
    case MissionCollectionType::ComboCollection:
        return sum([&](const auto& objective) { return CountCombos(level, objective); });
    }
    return 0;
}

} // namespace

WorldMissionManager::WorldMissionManager(IMutableStorage<WorldMissionParticipation>& storage,
                                         const IFeatureUnlockManager& features,
                                         const ILevelProgressionManager& progression,
                                         const Core::IDateTimeProvider& dates,
                                         Core::NotificationScheduler& notifications,
                                         const Core::SharedEngineCallbacks& engine)
    : _storage(storage)
    , _features(features)
    , _dates(dates)
{
    LoadOrReset(_storage);
    // The lambda keeps references to progression and notifications, so both must live as long as
    // the connection.
    _focusLost = engine.OnFocusedLost.Connect(
        [this, &progression, &notifications]
        {
            // Between two shows nobody who has won all levels could fulfil them.
            if (IsUnlocked() && progression.HasNextLevel() && GetCurrentDailyEndTime() > _dates.UtcNow())
                notifications.ScheduleDailyMissionReset(GetCurrentDailyEndTime());
        });
}

bool WorldMissionManager::IsUnlocked() const
{
    return _features.HasUnlocked(FeatureId::DailyMissions, false);
}

void WorldMissionManager::Open()
{
    if (!IsUnlocked())
        return;
    // An end is also over when it is later than a fresh one could be. On the 10th the latest daily
    // end is the midnight that begins the 11th, so a stored end on the 15th counts as over.
    const Engine::DateTime now = _dates.UtcNow();
    // A clock that was set back must not hold the next ones up.
    const auto isOver = [&](Engine::DateTime end, Engine::DateTime latest)
    { return !Core::HasLostTime(_dates) && (end <= now || end > latest); };
    WorldMissionParticipation& missions = _storage.Data();
    if (isOver(missions.weeklyEndDate, NextSunday(now)))
    {
        missions.weeklyEndDate = NextSunday(now);
        missions.weeklyCollected = 0;
        _storage.Save();
    }
    // The last two checks don't depend on the clock: an empty list or an unknown index leads to a
    // new draw even while time counts as lost.
    if (isOver(missions.missionEndDate, NextMidnight(now)) || missions.missionData.empty() ||
        !std::ranges::all_of(missions.missionData, IsKnown))
        SetupNewDailyReward();
}

void WorldMissionManager::SetupNewDailyReward()
{
    WorldMissionParticipation& missions = _storage.Data();
    missions.missionEndDate = NextMidnight(_dates.UtcNow());
    missions.missionData.clear();
    // A repeated mission is drawn again until all are different, so the table must hold at least
    // MaxDailyMissions entries or the loop never ends.
    while (missions.missionData.size() < MaxDailyMissions)
    {
        const std::int32_t drawn = Core::PickIndex(Core::WeightedRandom::DefaultRandom(),
                                                   static_cast<int>(AllWorldMissions().size()));
        if (std::ranges::find(missions.missionData, drawn, &MissionParticipationData::worldMissionIndex) ==
            missions.missionData.end())
            missions.missionData.push_back({.worldMissionIndex = drawn});
    }
    _storage.Save();
}

std::vector<WorldMissionManager::Mission> WorldMissionManager::FetchAllMissions() const
{
    std::vector<Mission> missions;
    if (IsUnlocked())
        for (const MissionParticipationData& mission : _storage.Data().missionData)
            missions.push_back({DataOf(mission), mission});
    return missions;
}

bool WorldMissionManager::IsMissionDone(std::size_t index) const
{
    return IsDone(_storage.Data().missionData.at(index));
}

std::vector<std::size_t> WorldMissionManager::ClaimableMissions() const
{
    std::vector<std::size_t> claimable;
    const auto missions = FetchAllMissions();
    // The fetched list keeps the stored order, so these indices fit IsMissionDone and
    // SetMissionToClaimed.
    for (std::size_t index = 0; index < missions.size(); ++index)
        if (IsDone(missions[index].Participation) && !missions[index].Participation.isClaimed)
            claimable.push_back(index);
    return claimable;
}

void WorldMissionManager::SetMissionToClaimed(std::size_t index)
{
    _storage.Data().missionData.at(index).isClaimed = true;
}

void WorldMissionManager::UpdateLastSeenValues()
{
    for (MissionParticipationData& mission : _storage.Data().missionData)
        mission.lastSeenValue = mission.currentCollected;
    _storage.Save();
}

std::vector<Reward> WorldMissionManager::AppendWeeklyCollection(std::int32_t addedCollection)
{
    std::int32_t& collected = _storage.Data().weeklyCollected;
    const std::int32_t before = collected;
    collected += addedCollection;
    std::vector<Reward> reached;
    // A chest is answered only when this step crosses its threshold, so the next claim doesn't
    // bring it again. From 4, adding 1 reaches the chest at 5; from 5, adding 1 reaches none; from
    // 4, adding 8 reaches those at 5 and 12.
    for (const WeeklyReward& chest : WeeklyRewardMissions())
        if (chest.Threshold > before && chest.Threshold <= collected)
            reached.push_back(chest.Chest);
    // Also writes a claim set just before, as both are in the same storage.
    _storage.Save();
    return reached;
}

void WorldMissionManager::Collected(const GameToWorldContext& level)
{
    // Done missions are skipped and the others stop at their goal: 28 of 30 plus 5 gives 30. The
    // day's end isn't checked, so a level won after midnight still counts for the old missions
    // until Open runs.
    for (MissionParticipationData& mission : _storage.Data().missionData)
        if (!IsDone(mission))
            mission.currentCollected = std::min(mission.currentCollected + Count(DataOf(mission), level),
                                                DataOf(mission).GoalCollection);
    _storage.Save();
}

} // namespace Vorsk::Shared
