/*
 * Numbers the features that can be opened, switched on or off, or announced. The numbers are
 * written out, so a new entry doesn't shift the others. Only the names in the describe list at the
 * end can be found through Boost.Describe; an entry left out there still works in code.
 */
#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// What opens up as the player's level rises.
enum class FeatureId : std::int32_t
{
    // Also the answer of GetIfPartOfSet when nothing matches.
    None = 0,
    // The numbers group the features and say nothing about when they open: Avatar is 500 and opens
    // at level 11, Neighbor1 is 300 and opens at 17.
    Pet = 1,
    PreGameBooster = 100,
    InGameBooster1 = 101,
    InGameBooster2 = 102,
    InGameBooster3 = 103,
    InGameBooster4 = 104,
    LevelStreak = 200,
    Neighbor1 = 300,
    FirstRescue = 400,
    NurtureEvent = 401,
    SecondRescue = 402,
    FirstLure = 403,
    CollectEvent = 405,
    AgilityRaceEvent = 406,
    EnduranceRaceEvent = 407,
    DuelEvent = 408,
    FirstFeeding = 409,
    ForeshadowLadder = 410,
    // The two offers are described by name but have no row in the unlock table, so
    // FeatureUnlockManager gives them level -1 and never counts them as unlocked.
    ConversionOffer = 450,
    EndlessSnakeOffer = 451,
    Avatar = 500,
    BlockerBottle = 600,
    BlockerGrass = 601,
    BlockerColourCrate = 602,
    BlockerSoda = 603,
    BlockerClouds = 604,
    BlockerColourLockedAreas = 605,
    BlockerCoconut = 606,
    BlockerTeddyBear = 607,
    BlockerButterfly = 608,
    BlockerMusicBox = 609,
    BlockerPetBox = 610,
    BlockerFireworks = 611,
    BlockerIce = 612,
    BlockerBottleSpawner = 613,
    BlockerSnake = 614,
    BlockerBush = 615,
    BlockerLadybug = 616,
    ObstacleMushroom = 700,
    ObstacleColourCrate = 701,
    ObstacleLarva = 702,
    ObstacleSnakeBasket = 703,
    ObstacleSmokeBarrel = 704,
    ObstacleMole = 705,
    ObstacleShield = 706,
    ObstacleClaw = 707,
    ObstacleStoneFace = 708,
    ObstacleRetractableWall = 709,
    ObstacleSnowBall = 710,
    ObstacleMovingClaw = 711,
    ObstacleMonkey = 712,
    ObstacleLockBox = 713,
    ObstacleLight = 714,
    ObstacleHappyTauntTotem = 715,
    // The loading screens have rows in part: 3, 5 and 9 have none. None of the ten is in the
    // describe list.
    SmartLoadingScreen1 = 800,
    SmartLoadingScreen2 = 801,
    SmartLoadingScreen3 = 802,
    SmartLoadingScreen4 = 803,
    SmartLoadingScreen5 = 804,
    SmartLoadingScreen6 = 805,
    SmartLoadingScreen7 = 806,
    SmartLoadingScreen8 = 807,
    SmartLoadingScreen9 = 808,
    SmartLoadingScreen10 = 809,
    PetLabelingScreens = 810,
    // The one feature whose level isn't fixed: FeatureUnlockManager works it out while the game
    // runs.
    EndOfContent = 900,
    DailyMissions = 901,
    PetPlaytime = 902,
    // Has no unlock level. It is listed in disabledFeatures, so IsFeatureEnabled answers false for
    // it and true for the race popups below.
    ShowEventStartPopups = 1000,
    ShowRaceEventStartPopups = 1001
};

// Those that content/ names: what is announced to the player, and offers.
BOOST_DESCRIBE_ENUM(FeatureId, ConversionOffer, EndlessSnakeOffer, Pet, FirstRescue, NurtureEvent,
                    PreGameBooster, FirstFeeding, InGameBooster1, SecondRescue, Avatar, FirstLure,
                    BlockerGrass, Neighbor1, InGameBooster2, ObstacleMushroom, CollectEvent, InGameBooster3,
                    BlockerButterfly, LevelStreak, InGameBooster4, ObstacleLarva, DailyMissions, BlockerSoda,
                    AgilityRaceEvent, EnduranceRaceEvent, DuelEvent, ObstacleColourCrate, BlockerColourCrate,
                    ObstacleSnakeBasket, BlockerClouds, ObstacleSmokeBarrel, BlockerColourLockedAreas,
                    ObstacleMole, BlockerCoconut, ObstacleShield, BlockerTeddyBear, ObstacleClaw,
                    BlockerMusicBox, ObstacleStoneFace, BlockerIce, ObstacleSnowBall, BlockerPetBox,
                    ObstacleMovingClaw, ObstacleRetractableWall, BlockerFireworks, ObstacleMonkey,
                    BlockerBottleSpawner, ObstacleLockBox, EndOfContent)

} // namespace Vorsk::Shared
