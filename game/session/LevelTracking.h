#pragma once

#include <cstdint>

namespace Vorsk::Core
{
class MeasureTime;
}

namespace Vorsk::Dorvik::Events
{
class GamePlay;
}

namespace Vorsk::Shared
{
class FrameTimeTracker;
class ILevelProgressionManager;
class SaveLureManager;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
class GameRoundStatistics;
}

namespace Vorsk::Game
{

class LoadedLevelContainer;

enum class LevelEndReason
{
    Cleared = 0,
    Failed = 1,
    Quit = 2
};

// Reports a level: what the player brought, how it ended, and how smoothly it ran.
class LevelTracking
{
public:
    LevelTracking(Dorvik::Events::GamePlay& gamePlayTracking, Switcher::GameRoundStatistics& round,
                  Shared::FrameTimeTracker& frameTimeTracker, const LoadedLevelContainer& loadedLevel,
                  const Shared::WorldToGameContext& context,
                  const Shared::ILevelProgressionManager& progression, const Shared::SaveLureManager& yard,
                  Core::MeasureTime& loadTime);

    // With the seed that it is really played from.
    void TrackStartLevel(int seed);
    void TrackEndLevel(LevelEndReason reason);

private:
    Dorvik::Events::GamePlay& _gamePlayTracking;
    Switcher::GameRoundStatistics& _round;
    Shared::FrameTimeTracker& _frameTimeTracker;
    const LoadedLevelContainer& _loadedLevel;
    const Shared::WorldToGameContext& _context;
    const Shared::ILevelProgressionManager& _progression;
    const Shared::SaveLureManager& _yard;
    Core::MeasureTime& _loadTime;
};

} // namespace Vorsk::Game
