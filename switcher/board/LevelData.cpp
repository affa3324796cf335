#include "switcher/board/LevelData.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "switcher/board/CellGrid.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

// Bounds that no level comes near; beyond them a file is damaged.
constexpr int MaxMoves = 10'000;
constexpr int MaxColors = 4;

void Require(bool condition, const std::string& field, const char* problem)
{
    if (!condition)
        throw Engine::ArgumentError(field + ": " + problem, field);
}

void CheckBoard(const CellGridData& grid)
{
    Require(grid.Width >= 1 && grid.Width <= CellGrid::MaxWidth, "Grid.Width", "a board has 1 to 9 columns");
    Require(grid.Height >= 1 && grid.Height <= CellGrid::MaxHeight, "Grid.Height",
            "a board has 1 to 127 rows");
    Require(grid.ExtraHeight >= 1 && grid.Height + grid.ExtraHeight <= CellGrid::MaxHeight + 1,
            "Grid.ExtraHeight", "there is room for 128 rows, and items need one to enter");
    Require(static_cast<int>(grid.Cells.size()) == grid.Width * grid.Height, "Grid.Cells",
            "there is one for every place of the board");
    const bool hasPlace = std::ranges::any_of(grid.Cells, [](const GridCellData& cell)
                                              { return cell.Type == GridCellType::Normal; });
    Require(hasPlace, "Grid.Cells", "all are void");
}

void CheckConfig(const LevelConfigData& config)
{
    Require(config.ColorCount >= 1 && config.ColorCount <= MaxColors, "Config.ColorCount",
            "pieces have 1 to 4 colours");
    Require(config.Moves >= 0 && config.Moves <= MaxMoves, "Config.Moves", "out of range");
    for (const GoalData& goal : config.Goals)
        Require(goal.Amount >= 0, "Config.Goals.Amount", "less than nothing");
}

void CheckSpawners(const SpawnerGrid& spawners, const CellGridData& grid)
{
    const auto columns = static_cast<std::size_t>(grid.Width);
    Require(spawners._spawnerItems.size() == columns, "SpawnerGrid._spawnerItems",
            "there is one for every column");
    Require(spawners._spawnerYPositions.size() == columns, "SpawnerGrid._spawnerYPositions",
            "there is one for every column");
    Require(spawners._preplacedSpawns.empty() || spawners._preplacedSpawns.size() == columns,
            "SpawnerGrid._preplacedSpawns", "there is one list for every column");
    for (const int row : spawners._spawnerYPositions)
        Require(row >= SpawnerGrid::NoSpawner && row < grid.Height, "SpawnerGrid._spawnerYPositions",
                "a column's items enter above a row of the board");
    for (const auto& spawner : spawners._spawnerItems)
        Require(!spawner || !spawner->GetActiveColors().empty() || !spawner->GetActivePowerUps().empty(),
                "SpawnerGrid._spawnerItems", "a spawner has something to drop");
}

// There are no pink pieces.
void SwitchPinkOff(SpawnerGrid& spawners)
{
    constexpr auto pink = static_cast<std::size_t>(GridColor::Pink);
    for (auto& spawner : spawners._spawnerItems)
        if (spawner && spawner->_activeColors.size() > pink && spawner->_activeColors[pink])
        {
            spawner->_activeColors[pink] = false;
            Engine::Log(Engine::LogLevel::Warning,
                        "A level's spawner drops pink pieces, which do not exist.");
        }
}

} // namespace

LevelDifficulty LevelConfigData::GetDifficultyFromTags() const
{
    const auto has = [this](Switcher::LevelTags tag)
    { return std::ranges::find(LevelTags, tag) != LevelTags.end(); };
    if (has(Switcher::LevelTags::Hard))
        return LevelDifficulty::Hard;
    return has(Switcher::LevelTags::SuperHard) ? LevelDifficulty::SuperHard : LevelDifficulty::Normal;
}

LevelData ReadLevel(std::string_view json)
{
    auto level = Engine::FromJson<LevelData>(json);
    Require(level.Grid.has_value(), "Grid", "missing");
    Require(level.Config.has_value(), "Config", "missing");
    CheckBoard(*level.Grid);
    CheckConfig(*level.Config);
    if (!level.SpawnerGrid)
        level.SpawnerGrid.emplace(level.Grid->Width, level.Grid->Height);
    if (!level.TutorialConfig)
        level.TutorialConfig.emplace();
    SwitchPinkOff(*level.SpawnerGrid);
    CheckSpawners(*level.SpawnerGrid, *level.Grid);
    // The two boards are turned against each other on nine columns.
    Require(!level.Config->ZandorMode || level.Grid->Width == CellGrid::MaxWidth, "Grid.Width",
            "a level with a pet board has 9 columns");
    Require(!level.Config->ZandorMode || level.PetGrid, "PetGrid", "missing");
    return level;
}

std::string WriteLevel(const LevelData& level)
{
    return Engine::ToJson(level);
}

} // namespace Vorsk::Switcher
