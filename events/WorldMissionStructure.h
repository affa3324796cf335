#pragma once

#include "economy/Rewards.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <span>
#include <vector>

// The table from which each day's missions are drawn, and what a week of them brings.
namespace Vorsk::Shared
{

enum class MissionCollectionType : std::int32_t
{
    NormalCollection = 0,
    CreateBoosterCollection = 1,
    PetCollection = 2,
    LevelCompleteCollection = 3,
    ComboCollection = 4
};
BOOST_DESCRIBE_ENUM(MissionCollectionType, NormalCollection, CreateBoosterCollection, PetCollection,
                    LevelCompleteCollection, ComboCollection)

enum class WorldMissionIconType : std::int32_t
{
    None = 0,
    Pet = 1,
    BombBomb = 2,
    Level = 3,
    AllPieces = 4,
    AnyCombo = 5,
    ColorBombColorBomb = 6
};
BOOST_DESCRIBE_ENUM(WorldMissionIconType, None, Pet, BombBomb, Level, AllPieces, AnyCombo, ColorBombColorBomb)

// What counts for a mission. Each kind of mission reads its own field.
struct MissionObjectiveConfig
{
    Switcher::GridItemType gridType = Switcher::GridItemType::None;
    Switcher::GridColor gridColor = Switcher::GridColor::None;
    Switcher::PowerUpComboType comboType = Switcher::PowerUpComboType::None;
    std::int32_t goal = 0; // the moves that must be left
};

struct WorldMissionData
{
    MissionCollectionType CollectionType = MissionCollectionType::NormalCollection;
    std::int32_t GoalCollection = 0;
    std::vector<MissionObjectiveConfig> MissionConfigs = {};
    Reward GoalReward = {};
    WorldMissionIconType SpecialIcon = WorldMissionIconType::None;
};

struct WeeklyReward
{
    std::int32_t Threshold = 0; // in claimed missions
    Reward Chest = {};
};

namespace WorldMissionStructure
{

// Players' missions are stored by their place in this list.
std::span<const WorldMissionData> AllWorldMissions();
// The lowest threshold first.
std::span<const WeeklyReward> WeeklyRewardMissions();

} // namespace WorldMissionStructure

} // namespace Vorsk::Shared
