/*
 * Answers the progression interface from memory alone. The level number is the one value that can
 * be changed, and CurrentLevel and CalculateCurrentLevel both return it. Attempts, streaks and the
 * end of content have fixed answers, and their setters do nothing. Wins and losses are ignored
 * too, so the level moves on only through SetCurrentLevel.
 */
#pragma once

#include "levels/ILevelProgressionManager.h"

#include <cstdint>

namespace Vorsk::Shared
{

// Of a player for whom nothing is kept, and no level is the last.
class UnkeptProgression final : public ILevelProgressionManager
{
public:
    std::int32_t CurrentLevel() const override { return _level; }
    void SetCurrentLevel(std::int32_t level) override { _level = level; }
    std::int32_t EndOfContentCurrentLevel() const override { return 0; }
    void SetEndOfContentCurrentLevel(std::int32_t) override {}
    std::int32_t CurrentLevelAttempt() const override { return 0; }
    void SetCurrentLevelAttempt(std::int32_t) override {}
    std::int32_t LevelStreak() const override { return 0; }
    void SetLevelStreak(std::int32_t) override {}
    std::int32_t CachedLevelStreak() const override { return -1; }
    bool IsStreakMultiplyActive() const override { return false; }
    void StartingNewLevel() override {}
    void CurrentLevelWin() override {}
    void CurrentLevelLose() override {}
    std::int32_t CalculateCurrentLevel() const override { return _level; }
    bool EndOfContent() const override { return false; }
    bool IsInEndOfContent() const override { return false; }
    std::int32_t CalculateEndOfContentForMaxLevel() const override { return 0; }
    std::int32_t CalculateEndOfContentStartLevel() const override { return 0; }
    // The same answer whatever the stage, as no stage leads to a level here.
    std::int32_t FetchEocLevelFromStage(std::int32_t) const override { return -1; }

private:
    // Starts at 1. SetCurrentLevel checks no range, so zero and negative numbers are kept as
    // given.
    std::int32_t _level = 1;
};

} // namespace Vorsk::Shared
