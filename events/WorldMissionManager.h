#pragma once

#include "core/storage/Storage.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "events/WorldMissionStructure.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
class NotificationScheduler;
struct SharedEngineCallbacks;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class IFeatureUnlockManager;
class ILevelProgressionManager;
struct GameToWorldContext;

// How far the player has come in one of the day's missions.
struct MissionParticipationData
{
    std::int32_t currentCollected = 0;
    std::int32_t lastSeenValue = 0; // when he last looked
    bool isClaimed = false;
    std::int32_t worldMissionIndex = -1;
};
BOOST_DESCRIBE_STRUCT(MissionParticipationData, (),
                      (currentCollected, lastSeenValue, isClaimed, worldMissionIndex))

struct WorldMissionParticipation
{
    std::int32_t weeklyCollected = 0; // claimed missions
    Engine::DateTime weeklyEndDate = Engine::DateTime::FromUnixMilliseconds(0);
    Engine::DateTime missionEndDate = Engine::DateTime::FromUnixMilliseconds(0);
    std::vector<MissionParticipationData> missionData = {};
};
BOOST_DESCRIBE_STRUCT(WorldMissionParticipation, (),
                      (weeklyCollected, weeklyEndDate, missionEndDate, missionData))

// Three missions a day, drawn at random. Won levels fulfil them, and each that the player claims brings him
// closer to the chests of the week, which ends on Sunday. A day ends when he comes home, never under his
// eyes.
class WorldMissionManager
{
public:
    static constexpr std::size_t MaxDailyMissions = 3;

    struct Mission
    {
        const WorldMissionData& Data;
        MissionParticipationData Participation;
    };

    WorldMissionManager(IMutableStorage<WorldMissionParticipation>& storage,
                        const IFeatureUnlockManager& features, const ILevelProgressionManager& progression,
                        const Core::IDateTimeProvider& dates, Core::NotificationScheduler& notifications,
                        const Core::SharedEngineCallbacks& engine);

    // Begins a new week and a new day when their time has come. For every visit of home.
    void Open();

    // None while missions are locked.
    std::vector<Mission> FetchAllMissions() const;
    bool IsMissionDone(std::size_t index) const;
    // Done, with a reward that still waits.
    std::vector<std::size_t> ClaimableMissions() const;
    // Saving is left to the caller, who adds the week's point with it.
    void SetMissionToClaimed(std::size_t index);
    void SaveStorage() { _storage.Save(); }
    void UpdateLastSeenValues();
    Engine::DateTime GetCurrentDailyEndTime() const { return _storage.Data().missionEndDate; }
    Engine::DateTime GetCurrentWeeklyEndTime() const { return _storage.Data().weeklyEndDate; }

    std::int32_t GetWeeklyCollection() const { return _storage.Data().weeklyCollected; }
    // Answers the chests that are reached by it.
    std::vector<Reward> AppendWeeklyCollection(std::int32_t addedCollection);

    // Counts a won level.
    void Collected(const GameToWorldContext& level);

private:
    bool IsUnlocked() const;
    void SetupNewDailyReward();

    IMutableStorage<WorldMissionParticipation>& _storage;
    const IFeatureUnlockManager& _features;
    const Core::IDateTimeProvider& _dates;
    Engine::Connection _focusLost;
};

} // namespace Vorsk::Shared
