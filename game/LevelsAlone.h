/*
 * Answers questions about progress and features from two numbers in memory, with fixed values for
 * the rest. LevelFlow sets the level, reads it to choose a file and reports wins, while features
 * always count as open.
 */
#pragma once

#include "economy/FeatureUnlockManager.h"
#include "economy/ILevelProgressionManager.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Game
{

// Of a player who plays levels without a world around them: nothing is kept, and no level is the last.
class LevelsAlone final : public Shared::ILevelProgressionManager
{
public:
    std::int32_t CurrentLevel() const override { return _level; }
    // Leaves the attempt count as it is; only a win sets that back to zero.
    void SetCurrentLevel(std::int32_t level) override { _level = level; }
    std::int32_t EndOfContentCurrentLevel() const override { return 0; }
    void SetEndOfContentCurrentLevel(std::int32_t) override {}
    std::int32_t CurrentLevelAttempt() const override { return _attempt; }
    void SetCurrentLevelAttempt(std::int32_t attempt) override { _attempt = attempt; }

    std::int32_t LevelStreak() const override { return 0; }
    // The value is dropped, so the streak reads 0 whatever has been set.
    void SetLevelStreak(std::int32_t) override {}
    std::int32_t CachedLevelStreak() const override { return 0; }
    bool IsStreakMultiplyActive() const override { return false; }

    void StartingNewLevel() override {}
    // After two losses on level 1 the attempt count is 2; a win then gives level 2 and attempt 0.
    void CurrentLevelWin() override
    {
        ++_level;
        _attempt = 0;
    }
    void CurrentLevelLose() override { ++_attempt; }

    std::int32_t CalculateCurrentLevel() const override { return _level; }
    // Never true, so the level number can rise without end.
    bool EndOfContent() const override { return false; }
    bool IsInEndOfContent() const override { return false; }
    std::int32_t CalculateEndOfContentForMaxLevel() const override { return 0; }
    std::int32_t CalculateEndOfContentStartLevel() const override { return 0; }
    std::int32_t FetchEocLevelFromStage(std::int32_t) const override { return -1; }

private:
    std::int32_t _level = 1;
    std::int32_t _attempt = 0;
};

// Everything has been open for long.
class FeaturesAlone final : public Shared::IFeatureUnlockManager
{
public:
    // Empty for every level, in line with UnlocksAtCurrentLevel: features are open, but no level
    // is the one that opens them.
    std::vector<Shared::FeatureId> QueryUnlocked(std::int32_t) const override { return {}; }
    bool HasUnlocked(Shared::FeatureId, bool) const override { return true; }
    // Level 1 is where LevelsAlone starts, so even a new player has reached it.
    std::int32_t UnlocksAtLevel(Shared::FeatureId) const override { return 1; }
    std::int32_t NumLevelsUntilUnlock(Shared::FeatureId) const override { return 0; }
    bool UnlocksAtCurrentLevel(Shared::FeatureId) const override { return false; }
    bool IsFeatureEnabled(Shared::FeatureId) const override { return true; }
};

} // namespace Vorsk::Game
