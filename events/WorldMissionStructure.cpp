/*
 * Holds the missions and the weekly chests as constant lists and lends them out as spans. The
 * rewards and shared objectives stand above the lists because globals in a file are built from top
 * to bottom and the lists copy them. Both lists live until the program ends, so the spans need no
 * owner.
 */
#include "events/WorldMissionStructure.h"

#include <chrono>

namespace Vorsk::Shared::WorldMissionStructure
{

namespace
{

using namespace std::chrono_literals;
using enum MissionCollectionType;
using enum WorldMissionIconType;
using Switcher::GridColor;
using Switcher::GridItemType;
using Switcher::PowerUpComboType;

// Amount is a plain number for what is counted and a duration for what lasts a while.
template <class Amount>
Reward Grant(Consumable consumable, Amount amount)
{
    return {.CurrencyAmounts = {{consumable, amount}}};
}

const Reward coinReward = Grant(Consumable::Coin, 250);
const Reward coin100Reward = Grant(Consumable::Coin, 100);
const Reward pgRocket15Reward = Grant(Consumable::InfinitePreGameBooster1, 15min);
const Reward pgRocket30Reward = Grant(Consumable::InfinitePreGameBooster1, 30min);
const Reward pgBomb15Reward = pgRocket15Reward; // no slip: that mission brings rockets
const Reward pgBomb30Reward = Grant(Consumable::InfinitePreGameBooster2, 30min);
const Reward pgColorBomb15Reward = Grant(Consumable::InfinitePreGameBooster3, 15min);
const Reward unlimitedLife15Reward = Grant(Consumable::InfiniteLife, 15min);
const Reward unlimitedLife30Reward = Grant(Consumable::InfiniteLife, 30min);
const Reward hammerReward = Grant(Consumable::InGameBooster1, 1);
const Reward rocketReward = Grant(Consumable::InGameBooster3, 1);
const Reward shuffleReward = Grant(Consumable::InGameBooster4, 1);

// Count adds up all objectives of a mission, so both directions serve one goal.
const std::vector<MissionObjectiveConfig> lineBlasts = {{GridItemType::LineblastHorizontal},
                                                        {GridItemType::LineblastVertical}};

const std::vector<MissionObjectiveConfig> colorBombPairs = {
    {.comboType = PowerUpComboType::ColorbombColorbomb}};

// Stored missions point here by position, so a new entry belongs at the end; an insertion would
// turn running missions into others. The values are kind, goal, objectives, reward and icon. In
// the second level mission the first 5 is the number of levels, while .goal = 5 is the moves that
// must be left in each.
const std::vector<WorldMissionData> missions = {
    {CreateBoosterCollection, 30, {{GridItemType::Bomb}}, pgRocket30Reward},
    {PetCollection, 3, {}, coinReward, Pet},
    {CreateBoosterCollection, 25, {{GridItemType::Colorbomb}}, pgBomb15Reward},
    {LevelCompleteCollection, 5, {}, pgBomb30Reward, Level},
    {CreateBoosterCollection, 100, {{GridItemType::Missile}}, unlimitedLife15Reward},
    {NormalCollection, 3000, {{GridItemType::Piece, GridColor::AllColors}}, unlimitedLife30Reward, AllPieces},
    {NormalCollection, 500, {{GridItemType::Piece, GridColor::Blue}}, pgRocket15Reward},
    {ComboCollection, 20, {{.comboType = PowerUpComboType::AnyCombo}}, pgRocket30Reward, AnyCombo},
    {ComboCollection, 3, {{.comboType = PowerUpComboType::BombBomb}}, hammerReward, BombBomb},
    {NormalCollection, 800, {{GridItemType::Piece, GridColor::Yellow}}, coin100Reward},
    {CreateBoosterCollection, 25, lineBlasts, rocketReward},
    {NormalCollection, 20, {{GridItemType::Colorbomb}}, shuffleReward},
    {LevelCompleteCollection, 5, {{.goal = 5}}, coinReward, Level},
    {ComboCollection, 2, colorBombPairs, pgColorBomb15Reward, ColorBombColorBomb}};

// At one point for each claim, seven days of three missions give 21, so the last chest at 20
// leaves room for one miss.
const std::vector<WeeklyReward> chests = {
    {5, {{{Consumable::InGameBooster1, 1}, {Consumable::InfinitePreGameBooster3, 30min}}, 2}},
    {12, {{{Consumable::InGameBooster2, 1}, {Consumable::InGameBooster3, 1}}, 3}},
    {20, {{{Consumable::Coin, 1000}, {Consumable::InGameBooster4, 1}}, 4}}};

} // namespace

std::span<const WorldMissionData> AllWorldMissions()
{
    return missions;
}

std::span<const WeeklyReward> WeeklyRewardMissions()
{
    return chests;
}

} // namespace Vorsk::Shared::WorldMissionStructure
