#pragma once

#include "economy/WorldToGameContext.h"
#include "engine/base/Task.h"
#include "switcher/board/LevelData.h"

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

class IEndOfContentTargets;
class ILevelProgressionManager;
class IPetYard;
class LevelDataLoader;

// Prepares what the next level gets from the world.
class LevelContextConfigurator
{
public:
    LevelContextConfigurator(IPetYard& yard, const LevelDataLoader& levels,
                             const ILevelProgressionManager& progression,
                             IEndOfContentTargets& endOfContentTargets,
                             const Core::IDateTimeProvider& dateTimeProvider);

    static void ResetSavedConfig(WorldToGameContext& context);
    // The context must live until the task ends.
    Engine::Task<> Config(WorldToGameContext& context);
    void UpdateWinStreak(WorldToGameContext& context) const;
    // Whose pet a pet level is about.
    Engine::Task<std::optional<Online::UserProfile>> FindTarget(Switcher::ZandorModeType mode,
                                                                bool endOfContent);

private:
    IPetYard& _yard;
    const LevelDataLoader& _levels;
    const ILevelProgressionManager& _progression;
    IEndOfContentTargets& _endOfContentTargets;
    const Core::IDateTimeProvider& _dateTimeProvider;
};

} // namespace Vorsk::Shared
