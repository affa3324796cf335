#include "game/session/LevelTracking.h"

#include "analytics/GameRoundStatistics.h"
#include "analytics/events/GamePlay.h"
#include "core/MeasureTime.h"
#include "economy/WorldToGameContext.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/ILevelProgressionManager.h"
#include "people/SaveLureManager.h"
#include "ui/screen/FrameTimeTracker.h"

#include <variant>

namespace Vorsk::Game
{

namespace
{

enum class LevelType
{
    Switcher = 0,
    Save = 1,
    Lure = 2
};

LevelType GetLevelType(const Switcher::LevelConfigData& level)
{
    if (!level.ZandorMode)
        return LevelType::Switcher;
    return level.PetModeType == Switcher::ZandorModeType::Save ? LevelType::Save : LevelType::Lure;
}

} // namespace

LevelTracking::LevelTracking(Dorvik::Events::GamePlay& gamePlayTracking, Switcher::GameRoundStatistics& round,
                             Shared::FrameTimeTracker& frameTimeTracker,
                             const LoadedLevelContainer& loadedLevel,
                             const Shared::WorldToGameContext& context,
                             const Shared::ILevelProgressionManager& progression,
                             const Shared::SaveLureManager& yard, Core::MeasureTime& loadTime)
    : _gamePlayTracking(gamePlayTracking)
    , _round(round)
    , _frameTimeTracker(frameTimeTracker)
    , _loadedLevel(loadedLevel)
    , _context(context)
    , _progression(progression)
    , _yard(yard)
    , _loadTime(loadTime)
{
}

void LevelTracking::TrackStartLevel(int seed)
{
    const Switcher::LevelData& level = _loadedLevel.LevelData();
    const std::string id = level.LevelGuid.value_or("");
    const auto& boosters = _context.PreGameBoosters;
    const bool hasColorBomb = boosters.contains(Switcher::GridItemType::Colorbomb);
    const bool hasBomb = boosters.contains(Switcher::GridItemType::Bomb);
    const bool hasLineBlast = boosters.contains(Switcher::GridItemType::LineblastHorizontal);
    _round.NewRound(id, level.Version, hasColorBomb, hasBomb, hasLineBlast);

    const auto& measured = _loadTime.Context(); // the game's start isn't the level's
    const std::int64_t loadTime =
        measured && std::holds_alternative<std::int32_t>(*measured) ? _loadTime.Stop() : 0;
    const std::int64_t number = _context.EndOfContent ? _progression.EndOfContentCurrentLevel()
                                                      : _progression.CalculateCurrentLevel();
    _gamePlayTracking.LevelStart2(_context.GameRoundId, id, level.Version, _context.EndOfContent, number,
                                  static_cast<std::int64_t>(GetLevelType(*level.Config)), seed,
                                  _progression.CachedLevelStreak(),
                                  hasColorBomb | hasBomb << 1 | hasLineBlast << 2, loadTime);
    const bool isOwnPetHome = !_yard.IsPlayerPetLured() && !_yard.IsPlayerPetEating();
    _gamePlayTracking.PlayerProgressMetrics2(_context.GameRoundId, _context.EndOfContent, number,
                                             _context.Multiplier,
                                             std::ssize(_yard.CollectedPets().AllPets()) + isOwnPetHome,
                                             _yard.IsYardFull(), _yard.IsPlayerPetLured());
    _frameTimeTracker.Start();
}

void LevelTracking::TrackEndLevel(LevelEndReason reason)
{
    const Switcher::LevelData& level = _loadedLevel.LevelData();
    const std::string id = level.LevelGuid.value_or("");
    const bool isEndOfContent = _progression.IsInEndOfContent();
    const Switcher::GameRound& round = _round.GameRound();
    _gamePlayTracking.LevelEnd2(_context.GameRoundId, id, isEndOfContent,
                                isEndOfContent ? _progression.EndOfContentCurrentLevel()
                                               : _progression.CurrentLevel(),
                                static_cast<std::int64_t>(reason), round.Moves, round.Continues);

    _frameTimeTracker.Stop();
    const Shared::FrameTimeMetrics times = _frameTimeTracker.GetMetrics();
    _frameTimeTracker.Reset();
    _gamePlayTracking.LevelPerformance(_context.GameRoundId, id, level.Version, times.P50, times.P90,
                                       times.P95, times.P99, times.P999, times.P9999);
}

} // namespace Vorsk::Game
