/*
 * Describes the guided steps of a level as plain data: each step says what it points at, which
 * text it shows, which input it allows and what ends it. The enums have a fixed 32-bit type and
 * numbers that are written out or guarded by an assertion. Boost.Describe makes the fields and
 * some of the enums readable by name to generic code.
 */
#pragma once

#include "switcher/board/GridCoordinate.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Switcher
{

// What ends a step.
enum class TutorialHideType : std::int32_t
{
    // The numbers are written out, so a value added in between doesn't shift the others.
    OnMatch = 0,
    OnDiscard = 1,
    OnBoosterClick = 2,
    OnBoosterUse = 3
};
// The list is kept by hand: a new value must be added here too, or code that goes through the
// description won't find it.
BOOST_DESCRIBE_ENUM(TutorialHideType, OnMatch, OnDiscard, OnBoosterClick, OnBoosterUse)

// The input that a step allows.
enum class TutorialMatchType : std::int32_t
{
    Match = 0,
    Tap = 1,
    Any = 2
};
BOOST_DESCRIBE_ENUM(TutorialMatchType, Match, Tap, Any)

enum class TutorialTextKey : std::int32_t
{
    // Numbers follow from the order, starting at 0, so a new key belongs at the end. One put in
    // between would shift all after it.
    None,
    FirstMatch,
    ButterFlyKill,
    TargetIntro,
    MovesIntro,
    PetBoxIntro,
    FirstPowerupTap,
    FirstPowerupCombo,
    PetBoxAlmostClear,
    TargetIntroButterfly,
    FirstFourMatch,
    FirstLineSwipe,
    FirstSwitcherBoxIntro,
    FirstInBoosterSelection,
    FirstInBoosterUse,
    ReleaseAllButterflies,
    GreenCousinFirstTry,
    GreenCousinCollectionShow,
    SecondInBoosterSelection,
    SecondInBoosterUse,
    ThirdInBoosterSelection,
    ThirdInBoosterUse,
    FourthInBoosterSelection,
    FourthInBoosterUse,
    BottleUnlock,
    GrassUnlock,
    ColorCrateUnlock,
    SodaPopUnlock,
    CloudsUnlock,
    ColorLockedAreaUnlock,
    CoconutUnlock,
    TeddyBearUnlock,
    MushroomUnlock,
    ColorCrateObstacleUnlock,
    LarvaUnlock,
    SnakebasketUnlock,
    SmokeBarrelUnlock,
    MoleUnlock,
    ShieldUnlock,
    PetBoxMoreMatches,
    LevThreeTrigBomb,
    LevFourStart,
    PetLevelGenericReminder,
    CreateBomb,
    TriggerBomb,
    MergePowerups,
    FirstColumnSwipe,
    DroppingClawUnlock,
    ToyPianoUnlock,
    StoneFaceBasicUnlock,
    IceBlockUnlock,
    SnowballUnlock,
    PetBoxUnlock,
    MovingClawUnlock,
    SpinningRobotUnlock,
    LightBulbBombUnlock,
    FirstFiveMatch,
    CaseBMakeMoreMatches,
    MonkeyUnlock,
    BottleSpawnerUnlock,
    LockBoxUnlock1,
    LockBoxUnlock2,
    MonkeyUnlock2
};
// Fails when a key is added or removed before the last one. It doesn't notice two keys that trade
// places, nor a key added after MonkeyUnlock2.
static_assert(static_cast<int>(TutorialTextKey::MonkeyUnlock2) == 62);

// What a step points at.
enum class TutorialHighlightType : std::int32_t
{
    // Numbered by order as well, with the same kind of assertion below.
    Board,
    UIGoalTarget,
    UIMovesTarget,
    UIAvatarTarget,
    UIPetBoxOnly,
    UIInGameBooster1Unlock,
    UILastPetBoxOnly,
    UILastButterflies,
    UIInGameBooster2Unlock,
    UIInGameBooster3Unlock,
    UIInGameBooster4Unlock,
    UIMushroomOnly,
    UIColourCrateOnly,
    UILarvaUnlockOnly,
    UISnakeBasketOnly,
    UISmokeBarrelOnly,
    UIMoleOnly,
    UIShieldOnly,
    UIInGameBooster4Use,
    BoxOnly,
    BottleOnly,
    CoconutOnly,
    StoneOnly,
    SodaBoxOnly,
    BearOnly,
    ButterflyOnly,
    CloudOnly,
    NoHighlights,
    ObstacleClawOnly,
    MusicBoxOnly,
    StoneFaceBasicOnly,
    IceOnly,
    SnowballOnly,
    PetBoxOnly,
    MovingClawOnly,
    RetractableWallOnly,
    FireworkOnly,
    LockBoxOnly,
    MonkeyOnly,
    BottleSpawnerOnly
};
static_assert(static_cast<int>(TutorialHighlightType::BottleSpawnerOnly) == 39);

// A step left at its defaults points at the board without a text, allows a match and ends on one.
struct TutorialStep
{
    int OnMove = 0;
    // Cells of the move needn't be repeated here, since GetHighlightedTiles adds them. A cell in
    // both lists comes out twice.
    std::vector<GridCoordinate> HighlightedTiles;
    std::vector<GridCoordinate> MatchingTiles; // the cells of the move that the player is led to make
    TutorialHideType HideType = TutorialHideType::OnMatch;
    TutorialTextKey TextKey = TutorialTextKey::None;
    TutorialMatchType ForcedMatchType = TutorialMatchType::Match;
    TutorialHighlightType HighlightType = TutorialHighlightType::Board;
};
// The description takes the names from the code, so renaming a field also renames it for whatever
// reads it that way.
BOOST_DESCRIBE_STRUCT(TutorialStep, (),
                      (OnMove, HighlightedTiles, MatchingTiles, HideType, TextKey, ForcedMatchType,
                       HighlightType))

struct TutorialConfig
{
    bool allowedToLose = true;
    // The position in this list, from 0, is the step that GetHighlightedTiles takes.
    std::vector<TutorialStep> TutorialSteps;

    // The highlighted cells of a step and those of its move.
    std::vector<GridCoordinate> GetHighlightedTiles(int step) const;
};
BOOST_DESCRIBE_STRUCT(TutorialConfig, (), (allowedToLose, TutorialSteps))

} // namespace Vorsk::Switcher
