#include "levels/LevelProgressionManager.h"

#include "core/KeyValueStore.h"
#include "levels/GameLostFlag.h"
#include "levels/IEndOfContentEvent.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/SubtractiveRandom.h"
#include "online/ReleaseMetaDataCache.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Vorsk::Shared
{

Online::LevelProgression LevelProgressionMergeStrat::Merge(const Online::LevelProgression& local,
                                                           const Online::LevelProgression& remote) const
{
    constexpr std::int64_t most = 10'000;
    const auto possible = [](std::int64_t level) { return level <= most ? level : 0; };
    return {.currentLevel = std::max(possible(local.currentLevel), possible(remote.currentLevel)),
            .endOfContentCurrentLevel =
                MergeStage(local.endOfContentCurrentLevel, remote.endOfContentCurrentLevel),
            .attempt = local.attempt,
            .levelStreak = std::max(local.levelStreak, remote.levelStreak)};
}

std::int64_t LevelProgressionMergeStrat::MergeStage(std::int64_t local, std::int64_t remote) const
{
    const std::optional<std::int64_t> points = _endOfContentEvent.Points();
    if (!points) // another device may have joined the next round already
        return remote;
    if (*points == 0) // no stage of this round is won, so the server still knows one of an earlier round
        return local;
    return std::max(local, remote);
}

// A streak may fall.
Online::LevelProgression LevelProgressionMergeStrat::MergeUpload(const Online::LevelProgression& local,
                                                                 const Online::LevelProgression& remote) const
{
    Online::LevelProgression merged = Merge(local, remote);
    merged.levelStreak = local.levelStreak;
    return merged;
}

LevelProgressionManager::LevelProgressionManager(IMutableStorage<Online::LevelProgression>& storage,
                                                 const LevelRuntimeManager& levels,
                                                 const Online::ReleaseMetaDataCache& releases,
                                                 Core::IKeyValueStore& preferences,
                                                 IEndOfContentEvent& endOfContentEvent)
    : _storage(storage)
    , _levels(levels)
    , _releases(releases)
    , _preferences(preferences)
    , _endOfContentEvent(endOfContentEvent)
{
    LoadOrReset(_storage);
    _updated = _storage.OnDataUpdated.Connect([this](const auto&) { OnLevelProgressionUpdated.Raise(); });
    // Another device may have come further in it, which the server knows.
    _roundBegan = endOfContentEvent.OnRoundBegan.Connect(
        [this]
        {
            SetCurrentLevelAttempt(0);
            SetEndOfContentCurrentLevel(1);
        });
}

std::int32_t LevelProgressionManager::CurrentLevel() const
{
    // A damaged record must not leave the player without a level.
    constexpr std::int64_t last = std::numeric_limits<std::int32_t>::max();
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(Data().currentLevel, 1, last));
}

void LevelProgressionManager::SetCurrentLevel(std::int32_t level)
{
    _storage.Data().currentLevel = level;
    _storage.Save();
    OnLevelProgressionUpdated.Raise();
}

std::int32_t LevelProgressionManager::EndOfContentCurrentLevel() const
{
    if (!_endOfContentEvent.EndsAt()) // the next round begins with its first one
        return 1;
    return static_cast<std::int32_t>(std::max<std::int64_t>(Data().endOfContentCurrentLevel, 1));
}

void LevelProgressionManager::SetEndOfContentCurrentLevel(std::int32_t stage)
{
    _storage.Data().endOfContentCurrentLevel = stage;
    _storage.Save();
    OnLevelProgressionUpdated.Raise();
}

std::int32_t LevelProgressionManager::CurrentLevelAttempt() const
{
    return static_cast<std::int32_t>(Data().attempt);
}

void LevelProgressionManager::SetCurrentLevelAttempt(std::int32_t attempt)
{
    _storage.Data().attempt = attempt;
    _storage.Save();
}

std::int32_t LevelProgressionManager::LevelStreak() const
{
    return static_cast<std::int32_t>(Data().levelStreak);
}

void LevelProgressionManager::SetLevelStreak(std::int32_t streak)
{
    _storage.Data().levelStreak = std::clamp(streak, 0, 4);
    _storage.Save();
}

LevelProgressionManager::Place LevelProgressionManager::Reached() const
{
    return {CurrentLevel(), EndOfContentCurrentLevel(), _endOfContentEvent.EndsAt()};
}

void LevelProgressionManager::StartingNewLevel()
{
    EventManagerUtil::SetGameLostFlag(_preferences);
    _cachedLevelStreak = LevelStreak();
    _reachedAtStart = Reached();
    SetLevelStreak(0);
    SetCurrentLevelAttempt(CurrentLevelAttempt() + 1);
}

void LevelProgressionManager::CurrentLevelWin()
{
    EventManagerUtil::ClearGameLostFlag(_preferences);
    if (_cachedLevelStreak != -1) // a sign-in may have brought a longer one meanwhile
        SetLevelStreak(std::max(std::exchange(_cachedLevelStreak, -1), LevelStreak()));
    SetCurrentLevelAttempt(0);
    // A player who signs in meanwhile may have come further on another device, and hasn't won that level. Nor
    // does a stage count whose round is over.
    if (std::exchange(_reachedAtStart, std::nullopt).value_or(Reached()) != Reached())
        return;
    if (IsInEndOfContent())
        SetEndOfContentCurrentLevel(EndOfContentCurrentLevel() + 1);
    else
        SetCurrentLevel(CurrentLevel() + 1);
}

void LevelProgressionManager::CurrentLevelLose()
{
    _cachedLevelStreak = -1;
    SetLevelStreak(0);
}

std::int32_t LevelProgressionManager::MaxLevel() const
{
    return static_cast<std::int32_t>(_releases.GetActiveData().maxLevel);
}

std::int32_t LevelProgressionManager::CalculateEndOfContentForMaxLevel() const
{
    return std::min(_levels.GetEndOfContentLevelIndex() + 1, MaxLevel());
}

bool LevelProgressionManager::HasNextLevel() const
{
    return !EndOfContent() || _endOfContentEvent.EndsAt();
}

bool LevelProgressionManager::IsInEndOfContent() const
{
    if (_endOfContentEvent.EndsAt())
        return true;
    // Who has played all levels of an old version gets more with an update, not the show.
    return EndOfContent() && CalculateEndOfContentForMaxLevel() >= MaxLevel();
}

std::int32_t LevelProgressionManager::CalculateCurrentLevel() const
{
    if (!_endOfContentEvent.EndsAt())
        return CurrentLevel();
    return FetchEocLevelFromStage(EndOfContentCurrentLevel());
}

// All players of an event get the same level at the same stage.
std::int32_t LevelProgressionManager::FetchEocLevelFromStage(std::int32_t stage) const
{
    const std::optional<std::int64_t> end = _endOfContentEvent.EndsAt();
    if (!end)
        return -1;
    const std::uint32_t seed = static_cast<std::uint32_t>(*end) + static_cast<std::uint32_t>(stage);
    SubtractiveRandom random(static_cast<std::int32_t>(seed));
    return _levels.GetEndOfContentLevel(stage, random);
}

} // namespace Vorsk::Shared
