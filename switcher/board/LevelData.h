#pragma once

#include "switcher/board/GridCell.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/MetaSettings.h"
#include "switcher/board/PetItemType.h"
#include "switcher/board/SpawnerGrid.h"
#include "switcher/board/TutorialConfig.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The records of a level file.
namespace Vorsk::Switcher
{

struct GridItemData
{
    GridItemType Type = GridItemType::None;
    GridColor Color = GridColor::Red;
    GridItemConfig Config = GridItemConfig::Default;
};
BOOST_DESCRIBE_STRUCT(GridItemData, (), (Type, Color, Config))

struct GridCellData
{
    GridCellType Type = GridCellType::Normal;
    std::optional<GridItemData> Base;
    std::optional<GridItemData> Item;
    std::optional<GridItemData> Overlay;
};
BOOST_DESCRIBE_STRUCT(GridCellData, (), (Type, Base, Item, Overlay))

struct CellGridData
{
    int Width = 0;
    int Height = 0;
    int ExtraHeight = 0;
    std::vector<GridCellData> Cells; // row by row from the bottom, each from the left
};
BOOST_DESCRIBE_STRUCT(CellGridData, (), (Width, Height, ExtraHeight, Cells))

struct PetItemData
{
    PetItemType Type = PetItemType::None;
    GridColor Color = GridColor::Red;
    PetItemConfig Config = PetItemConfig::Default;
};
BOOST_DESCRIBE_STRUCT(PetItemData, (), (Type, Color, Config))

struct PetCellData
{
    std::optional<PetItemData> Below;
    std::optional<std::vector<std::optional<PetItemData>>>
        PathItems; // the stack on the path, the lowest first
    std::optional<PetItemData> Above;
};
BOOST_DESCRIBE_STRUCT(PetCellData, (), (Below, PathItems, Above))

struct PetGridData
{
    int Width = 0;
    int Height = 0;
    std::vector<PetCellData> Cells;
    Switcher::MetaSettings MetaSettings;
};
BOOST_DESCRIBE_STRUCT(PetGridData, (), (Width, Height, Cells, MetaSettings))

struct GoalData
{
    GridItemType Type = GridItemType::None;
    GridColor Color = GridColor::Red;
    int Amount = 0;
    GridItemConfig Look = GridItemConfig::Default; // how most of it lies on the board; not stored
};
BOOST_DESCRIBE_STRUCT(GoalData, (), (Type, Color, Amount))

// A group of curtains and what opens it. The groups are numbered in the order in which a scan of the board
// meets them.
struct LevelCovers
{
    int Prio = 0;
    GridColor Color = GridColor::Red;
    int Amount = 0;
};
BOOST_DESCRIBE_STRUCT(LevelCovers, (), (Prio, Color, Amount))

enum class LevelTags : std::int32_t
{
    None = 0,
    Tutorial = 1,
    Easy = 2,
    Normal = 3,
    Hard = 4,
    SuperHard = 5,
    Unbalanced = 6,
    Balanced = 7,
    NotEoc = 8
};
BOOST_DESCRIBE_ENUM(LevelTags, None, Tutorial, Easy, Normal, Hard, SuperHard, Unbalanced, Balanced, NotEoc)

enum class LevelDifficulty : std::int32_t
{
    Normal = 0,
    Hard = 1,
    SuperHard = 2
};
BOOST_DESCRIBE_ENUM(LevelDifficulty, Normal, Hard, SuperHard)

enum class ZandorModeType : std::int32_t
{
    Save = 0,
    Lure = 1
};
BOOST_DESCRIBE_ENUM(ZandorModeType, Save, Lure)

enum class ZandorModeSaveTheme : std::int32_t
{
    Crypt = 0,
    BurningHouse = 1,
    IceWorld = 2,
    Factory = 3,
    DarkTunnel = 4
};
BOOST_DESCRIBE_ENUM(ZandorModeSaveTheme, Crypt, BurningHouse, IceWorld, Factory, DarkTunnel)

enum class ZandorModeLureTheme : std::int32_t
{
    Neighbour = 0,
    EndOfContent = 1,
    Park = 2
};
BOOST_DESCRIBE_ENUM(ZandorModeLureTheme, Neighbour, EndOfContent, Park)

struct LevelConfigData
{
    int Seed = 0; // 0 for a random one
    int ColorCount = 0;
    int Moves = 0;
    std::vector<GoalData> Goals;
    bool ZandorMode = false; // played with the pet board
    std::vector<Switcher::LevelTags> LevelTags;
    std::vector<LevelCovers> LevelCoverList;
    ZandorModeType PetModeType = ZandorModeType::Save;
    int PetModeTheme = 0; // a theme of the mode
    int StoppingBoosterSpawn = 0;
    Switcher::MetaSettings MetaSettings;

    LevelDifficulty GetDifficultyFromTags() const;
};
BOOST_DESCRIBE_STRUCT(LevelConfigData, (),
                      (Seed, ColorCount, Moves, Goals, ZandorMode, LevelTags, LevelCoverList, PetModeType,
                       PetModeTheme, StoppingBoosterSpawn, MetaSettings))

struct LevelData
{
    std::int64_t Version = 0;
    std::optional<std::string> LevelGuid;
    std::optional<CellGridData> Grid;
    std::optional<LevelConfigData> Config;
    std::optional<Switcher::SpawnerGrid> SpawnerGrid;
    std::optional<PetGridData> PetGrid;
    std::optional<Switcher::TutorialConfig> TutorialConfig = Switcher::TutorialConfig();
    std::optional<std::string> GeneratedName;
};
BOOST_DESCRIBE_STRUCT(LevelData, (),
                      (Version, LevelGuid, Grid, Config, SpawnerGrid, PetGrid, TutorialConfig, GeneratedName))

// Reads a level file and checks that it can be played. An error names the field that is wrong.
LevelData ReadLevel(std::string_view json);
std::string WriteLevel(const LevelData& level);

} // namespace Vorsk::Switcher
