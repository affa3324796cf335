#pragma once

#include "levels/ILevelProgressionManager.h"

namespace Vorsk::Shared
{

// The level streak that the play popup showed last, from which it counts on to the present one.
struct LastSeenStreakContainer
{
    // Begins with the player's streak at the start of the app.
    explicit LastSeenStreakContainer(const ILevelProgressionManager& progressionManager)
        : LastSeenStreak(progressionManager.LevelStreak())
    {
    }

    int LastSeenStreak;
};

} // namespace Vorsk::Shared
