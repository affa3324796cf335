/*
 * Fills the context a level starts with: the boosters of the win streak, whether content has run
 * out, whose pet is at stake, and an id for the round. Config writes these anew each time and
 * leaves PreGameBoosters and CousinsAvailable alone, which ResetSavedConfig empties. Config may
 * wait for a target, so the context must live until its task ends.
 */
#include "levels/start/LevelContextConfigurator.h"

#include "core/DateTimeProvider.h"
#include "economy/Consumables.h"
#include "economy/IPetYard.h"
#include "events/IEndOfContentTargets.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"

#include <algorithm>

namespace Vorsk::Shared
{

LevelContextConfigurator::LevelContextConfigurator(IPetYard& yard, const LevelDataLoader& levels,
                                                   const ILevelProgressionManager& progression,
                                                   IEndOfContentTargets& endOfContentTargets,
                                                   const Core::IDateTimeProvider& dateTimeProvider)
    : _yard(yard)
    , _levels(levels)
    , _progression(progression)
    , _endOfContentTargets(endOfContentTargets)
    , _dateTimeProvider(dateTimeProvider)
{
}

void LevelContextConfigurator::ResetSavedConfig(WorldToGameContext& context)
{
    context.EndOfContent = false;
    context.SaveLureTarget.reset();
    context.PreGameBoosters.clear();
    context.CousinsAvailable.clear();
}

void LevelContextConfigurator::UpdateWinStreak(WorldToGameContext& context) const
{
    context.WinStreakBoosters.clear();
    // One booster for each win in a row, up to the size of the group: a streak of 2 gives the
    // first two. A negative streak becomes 0 before the cast, which would turn -1 into a huge
    // count.
    const auto count =
        std::min<std::size_t>(static_cast<std::size_t>(std::max(_progression.LevelStreak(), 0)),
                              CurrencyGroup::PreGameBoosters.size());
    for (std::size_t i = 0; i < count; ++i)
        context.WinStreakBoosters.insert(GetPowerUpFromPregameBooster(CurrencyGroup::PreGameBoosters[i]));
}

Engine::Task<std::optional<Online::UserProfile>>
LevelContextConfigurator::FindTarget(Switcher::ZandorModeType mode, bool endOfContent)
{
    // Checked first, so at the end of content the mode plays no part.
    if (endOfContent)
        co_return co_await _endOfContentTargets.FindEndOfContentTarget();
    co_return mode == Switcher::ZandorModeType::Lure ? _yard.FindPetLureTarget() : _yard.FindPetSaveTarget();
}

Engine::Task<> LevelContextConfigurator::Config(WorldToGameContext& context)
{
    UpdateWinStreak(context);
    context.EndOfContent = _progression.IsInEndOfContent();
    // Emptied first, so that a level without a pet, or one that didn't load, keeps no target from
    // the round before.
    context.SaveLureTarget.reset();
    const std::optional<Switcher::LevelData> level =
        _levels.LoadFromProgression(_progression.CalculateCurrentLevel());
    if (level && level->Config && level->Config->ZandorMode)
        context.SaveLureTarget = co_await FindTarget(level->Config->PetModeType, context.EndOfContent);
    context.GameRoundId = _dateTimeProvider.UtcNow().UnixMilliseconds();
}

} // namespace Vorsk::Shared
