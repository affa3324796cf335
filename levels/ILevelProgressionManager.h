#pragma once

#include "engine/base/Event.h"

#include <cstdint>

namespace Vorsk::Shared
{

// Where the player stands: the level, the streak of wins, and the stage of the endless play that follows the
// last level.
class ILevelProgressionManager
{
public:
    virtual ~ILevelProgressionManager() = default;

    Engine::Event<> OnLevelProgressionUpdated;

    virtual std::int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(std::int32_t level) = 0;
    virtual std::int32_t EndOfContentCurrentLevel() const = 0;
    virtual void SetEndOfContentCurrentLevel(std::int32_t stage) = 0;
    virtual std::int32_t CurrentLevelAttempt() const = 0;
    virtual void SetCurrentLevelAttempt(std::int32_t attempt) = 0;

    // 0 to 4. It is 0 while a level runs, so that nobody saves it by closing the game; the cached one is what
    // the player started with, -1 when no level runs.
    virtual std::int32_t LevelStreak() const = 0;
    virtual void SetLevelStreak(std::int32_t streak) = 0;
    virtual std::int32_t CachedLevelStreak() const = 0;
    virtual bool IsStreakMultiplyActive() const = 0;

    // A level starts, and then is won or lost. The caller raises the streak after a win.
    virtual void StartingNewLevel() = 0;
    virtual void CurrentLevelWin() = 0;
    virtual void CurrentLevelLose() = 0;

    // The level to play next, also in endless play.
    virtual std::int32_t CalculateCurrentLevel() const = 0;

    // No levels are left. Then only the show brings more, where one runs.
    virtual bool EndOfContent() const = 0;
    virtual bool HasNextLevel() const { return !EndOfContent(); }
    // Endless play goes on.
    virtual bool IsInEndOfContent() const = 0;
    virtual std::int32_t CalculateEndOfContentForMaxLevel() const = 0;
    virtual std::int32_t CalculateEndOfContentStartLevel() const = 0;
    // -1 when there is none.
    virtual std::int32_t FetchEocLevelFromStage(std::int32_t stage) const = 0;
};

} // namespace Vorsk::Shared
