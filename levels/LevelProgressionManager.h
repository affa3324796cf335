/*
 * Keeps level, stage, attempt and streak in one stored record and settles how two copies of that
 * record are merged. StartingNewLevel puts the streak aside and notes the place reached.
 * CurrentLevelWin brings the streak back and moves on if the place is still the same, while
 * CurrentLevelLose drops the streak. As long as the event has an end time, play goes by stage
 * instead of level.
 */
#pragma once

#include "core/storage/MergeStrat.h"
#include "core/storage/Storage.h"
#include "levels/ILevelProgressionManager.h"
#include "online/ProgressRecords.h"

#include <optional>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class IEndOfContentEvent;
class LevelRuntimeManager;

namespace Online
{
class ReleaseMetaDataCache;
}

// What one device has reached, no other takes away, and no older version that has fewer levels. So many that
// no version will have them were won by nobody, and a stage of the show ends with its round.
class LevelProgressionMergeStrat final : public IMergeStrat<Online::LevelProgression>
{
public:
    explicit LevelProgressionMergeStrat(const IEndOfContentEvent& endOfContentEvent)
        : _endOfContentEvent(endOfContentEvent)
    {
    }

    // A level above 10,000 counts as 0, so local 12 and remote 20,000 give 12. The attempt count
    // stays the local one.
    Online::LevelProgression Merge(const Online::LevelProgression& local,
                                   const Online::LevelProgression& remote) const override;
    bool GuardsUploads() const override { return true; }
    // Merges the same way but keeps the local streak, as the larger one would undo a loss: local 0
    // and remote 3 give 0.
    Online::LevelProgression MergeUpload(const Online::LevelProgression& local,
                                         const Online::LevelProgression& remote) const override;

private:
    std::int64_t MergeStage(std::int64_t local, std::int64_t remote) const;

    const IEndOfContentEvent& _endOfContentEvent;
};

class LevelProgressionManager final : public ILevelProgressionManager
{
public:
    LevelProgressionManager(IMutableStorage<Online::LevelProgression>& storage,
                            const LevelRuntimeManager& levels, const Online::ReleaseMetaDataCache& releases,
                            Core::IKeyValueStore& preferences, IEndOfContentEvent& endOfContentEvent);

    std::int32_t CurrentLevel() const override;
    void SetCurrentLevel(std::int32_t level) override;
    std::int32_t EndOfContentCurrentLevel() const override;
    void SetEndOfContentCurrentLevel(std::int32_t stage) override;
    std::int32_t CurrentLevelAttempt() const override;
    void SetCurrentLevelAttempt(std::int32_t attempt) override;
    std::int32_t LevelStreak() const override;
    void SetLevelStreak(std::int32_t streak) override;
    std::int32_t CachedLevelStreak() const override { return _cachedLevelStreak; }
    // SetLevelStreak stops at 4, so this asks for the full streak. StartingNewLevel sets it to 0,
    // so a running level has to go by CachedLevelStreak.
    bool IsStreakMultiplyActive() const override { return LevelStreak() > 3; }

    void StartingNewLevel() override;
    // Without a StartingNewLevel before it there is no noted place to compare, and the win still
    // counts.
    void CurrentLevelWin() override;
    void CurrentLevelLose() override;

    std::int32_t CalculateCurrentLevel() const override;
    // With a last level index of 99 and a maxLevel of 120, the last level is 100: level 100 is
    // still content, 101 is past it.
    bool EndOfContent() const override { return CalculateEndOfContentForMaxLevel() < CurrentLevel(); }
    bool HasNextLevel() const override;
    // In that example a player at 101 isn't in endless play unless the event runs, since 100 is
    // below 120.
    bool IsInEndOfContent() const override;
    std::int32_t CalculateEndOfContentForMaxLevel() const override;
    std::int32_t CalculateEndOfContentStartLevel() const override
    {
        return CalculateEndOfContentForMaxLevel() + 1;
    }
    std::int32_t FetchEocLevelFromStage(std::int32_t stage) const override;

private:
    const Online::LevelProgression& Data() const { return _storage.Data(); }
    std::int32_t MaxLevel() const;
    // The end time of the event is compared as well, so stage 3 of one round differs from stage 3
    // of the next.
    struct Place
    {
        std::int32_t Level;
        std::int32_t Stage;
        std::optional<std::int64_t> Round; // of the stage
        bool operator==(const Place&) const = default;
    };
    Place Reached() const;

    IMutableStorage<Online::LevelProgression>& _storage;
    const LevelRuntimeManager& _levels;
    const Online::ReleaseMetaDataCache& _releases;
    Core::IKeyValueStore& _preferences;
    const IEndOfContentEvent& _endOfContentEvent;
    std::int32_t _cachedLevelStreak = -1;
    std::optional<Place> _reachedAtStart; // of the running level
    Engine::Connection _updated;
    Engine::Connection _roundBegan;
};

} // namespace Vorsk::Shared
