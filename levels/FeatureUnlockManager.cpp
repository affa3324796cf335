/*
 * Answers when a feature opens by comparing the level in its row with the player's current one.
 * The rows are copied from a constant table, and the one for EndOfContent is rewritten at the
 * start and whenever new release data arrives; listeners are told after that. A feature without a
 * row has level -1, which the other answers build on.
 */
#include "levels/FeatureUnlockManager.h"

#include "levels/ILevelProgressionManager.h"
#include "online/ReleaseMetaDataCache.h"

#include <algorithm>
#include <array>

namespace Vorsk::Shared
{

using enum FeatureId;

namespace
{

// The rows needn't be sorted, since each lookup goes through them from the start, and several may
// share a level. A feature should have one row only: a lookup by feature stops at the first.
constexpr FeatureUnlock unlocks[] = {
    {Pet, 1},
    {SmartLoadingScreen1, 2},
    {SmartLoadingScreen2, 3},
    {ForeshadowLadder, 3},
    {FirstRescue, 4},
    {PreGameBooster, 5},
    {NurtureEvent, 5},
    {SmartLoadingScreen6, 4},
    {SmartLoadingScreen4, 5},
    {SmartLoadingScreen7, 6},
    {FirstFeeding, 6},
    {InGameBooster1, 7},
    {SmartLoadingScreen10, 8},
    {SecondRescue, 8},
    {SmartLoadingScreen8, 9},
    {Avatar, 11},
    {FirstLure, 12},
    {BlockerGrass, 14},
    {Neighbor1, 17},
    {InGameBooster2, 18},
    {ObstacleMushroom, 20},
    {CollectEvent, 25},
    {InGameBooster3, 27},
    {BlockerButterfly, 30},
    {LevelStreak, 34},
    {InGameBooster4, 37},
    {ObstacleLarva, 40},
    {DailyMissions, 45},
    {BlockerSoda, 50},
    {AgilityRaceEvent, 60},
    {EnduranceRaceEvent, 60},
    {DuelEvent, 60},
    {ObstacleColourCrate, 64},
    {BlockerColourCrate, 74},
    {ObstacleSnakeBasket, 88},
    {BlockerClouds, 102},
    {PetLabelingScreens, 104},
    {ObstacleSmokeBarrel, 116},
    {BlockerColourLockedAreas, 126},
    {ObstacleMole, 144},
    {BlockerCoconut, 150},
    {ObstacleShield, 168},
    {BlockerTeddyBear, 182},
    {ObstacleClaw, 208},
    {BlockerMusicBox, 229},
    {ObstacleStoneFace, 248},
    {BlockerIce, 265},
    {ObstacleSnowBall, 280},
    {BlockerPetBox, 305},
    {ObstacleMovingClaw, 328},
    {ObstacleRetractableWall, 352},
    {BlockerFireworks, 370},
    {ObstacleMonkey, 408},
    {BlockerBottleSpawner, 445},
    {ObstacleLockBox, 484},
    {EndOfContent, 0},
};

// With it, races would no longer open their popups by themselves: Promotions shows one kind or the other.
constexpr std::array disabledFeatures = {ShowEventStartPopups};

} // namespace

FeatureUnlockManager::FeatureUnlockManager(const ILevelProgressionManager& progression,
                                           Online::ReleaseMetaDataCache& releases)
    : _progression(progression)
    , _unlocks(std::begin(unlocks), std::end(unlocks))
{
    // Where endless play begins is the server's to say.
    const auto update = [this]
    {
        // The result is used unchecked, so the table has to keep its row for EndOfContent. The 0
        // written there is replaced before the constructor ends.
        std::ranges::find(_unlocks, EndOfContent, &FeatureUnlock::FeatureId)->Level =
            _progression.CalculateEndOfContentStartLevel();
    };
    update();
    _releasesUpdated = releases.OnReleaseMetaDataUpdated.Connect(
        [this, update]
        {
            // The new level has to be in place before the event, so that listeners who ask again
            // get it.
            update();
            OnUnlocksUpdated.Raise();
        });
}

std::vector<FeatureId> FeatureUnlockManager::QueryUnlocked(std::int32_t level) const
{
    // Filled in the order of the table: level 60 gives AgilityRaceEvent, EnduranceRaceEvent,
    // DuelEvent. It is empty when nothing opens at that level.
    std::vector<FeatureId> features;
    for (const FeatureUnlock& unlock : _unlocks)
        if (unlock.Level == level)
            features.push_back(unlock.FeatureId);
    return features;
}

std::int32_t FeatureUnlockManager::UnlocksAtLevel(FeatureId feature) const
{
    const auto found = std::ranges::find(_unlocks, feature, &FeatureUnlock::FeatureId);
    return found == _unlocks.end() ? -1 : found->Level;
}

bool FeatureUnlockManager::HasUnlocked(FeatureId feature, bool delayed) const
{
    const std::int32_t level = UnlocksAtLevel(feature);
    // Without the test for -1, a feature with no row would pass as open at any level from 0 up.
    // Delayed means one level later: FirstFeeding opens at 6, or at 7 when delayed.
    return level != -1 && _progression.CurrentLevel() >= level + (delayed ? 1 : 0);
}

std::int32_t FeatureUnlockManager::NumLevelsUntilUnlock(FeatureId feature) const
{
    // Negative once the level has passed: at level 10 Avatar gives 1 and Pet gives -9. A feature
    // without a row gives -11 there, which is no distance at all.
    return UnlocksAtLevel(feature) - _progression.CurrentLevel();
}

bool FeatureUnlockManager::UnlocksAtCurrentLevel(FeatureId feature) const
{
    return NumLevelsUntilUnlock(feature) == 0;
}

bool FeatureUnlockManager::IsFeatureEnabled(FeatureId feature) const
{
    // Independent of the player's level: a feature may be enabled and not yet unlocked.
    return std::ranges::find(disabledFeatures, feature) == disabledFeatures.end();
}

FeatureId GetIfPartOfSet(std::span<const FeatureId> ids, std::span<const FeatureId> contains)
{
    // The order of the second list decides: with Avatar, Pet in ids and Pet, Avatar in contains,
    // the answer is Pet.
    const auto found = std::ranges::find_first_of(contains, ids);
    return found == contains.end() ? FeatureId::None : *found;
}

} // namespace Vorsk::Shared
