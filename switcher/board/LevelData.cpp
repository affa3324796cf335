/*
 * Reads a level from JSON, refuses one that breaks the rules of the board, and completes what may
 * be left out. ReadLevel runs the checks in a fixed order: the board's size comes first because
 * the later ones index its cells by column and row without looking at bounds. Some steps change
 * the level on the way: pink is switched off in spawners, columns without places are handled, and
 * each goal gets its look. The first broken rule throws an ArgumentError that names the field.
 */
#include "switcher/board/LevelData.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Record.h"
#include "switcher/board/CellGrid.h"

#include <algorithm>
#include <map>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Bounds that no level comes near; beyond them a file is damaged.
constexpr int maxMoves = 10'000;
// Red to Yellow, the values 0 to 3 of GridColor.
constexpr int pieceColors = 4;
// The colour bomb, the bomb, the missile and the line blasts in two directions.
constexpr std::size_t powerUps = 5;

void Require(bool condition, const std::string& field, const char* problem)
{
    // The field goes into the text and is also passed on its own, so a missing grid reads "Grid:
    // missing".
    if (!condition)
        throw Engine::ArgumentError(field + ": " + problem, field);
}

// Columns and cells count from 0, at the lower left.
void RequireAt(int column, bool condition, const char* field, const char* problem)
{
    // Tested here as well as in Require, so that the text with the place is put together only on
    // failure.
    if (!condition)
        Require(false, std::string(field) + ", column " + std::to_string(column), problem);
}
void RequireAt(GridCoordinate cell, bool condition, const char* field, const char* problem)
{
    if (!condition)
        Require(false, std::string(field) + ", cell " + cell.ToString(), problem);
}

void CheckBoard(const CellGridData& grid)
{
    Require(grid.Width >= 1 && grid.Width <= CellGrid::MaxWidth, "Grid.Width", "a board has 1 to 9 columns");
    Require(grid.Height >= 1 && grid.Height <= CellGrid::MaxHeight, "Grid.Height",
            "a board has 1 to 127 rows");
    // The highest row has to fit the signed byte of a GridCoordinate. With 127 rows only one extra
    // row is left, which makes rows 0 to 127.
    Require(grid.ExtraHeight >= 1 && grid.Height + grid.ExtraHeight <= CellGrid::MaxHeight + 1,
            "Grid.ExtraHeight", "there is room for 128 rows, and items need one to enter");
    // HasPlace, CheckItems and CheckEntries rely on this when they compute an index from column,
    // row and width.
    Require(static_cast<int>(grid.Cells.size()) == grid.Width * grid.Height, "Grid.Cells",
            "there is one for every place of the board");
    const bool hasPlace = std::ranges::any_of(grid.Cells, [](const GridCellData& cell)
                                              { return cell.Type == GridCellType::Normal; });
    Require(hasPlace, "Grid.Cells", "all are void");
}

void CheckConfig(const LevelConfigData& config)
{
    Require(config.ColorCount >= 1 && config.ColorCount <= pieceColors, "Config.ColorCount",
            "pieces have 1 to 4 colours");
    // Zero moves are accepted.
    Require(config.Moves >= 0 && config.Moves <= maxMoves, "Config.Moves", "out of range");
    for (const GoalData& goal : config.Goals)
        Require(goal.Amount >= 1, "Config.Goals.Amount", "a goal wants something");
}

// Needs a grid that has passed CheckBoard, since the index is not checked.
bool HasPlace(const CellGridData& grid, int column)
{
    for (int y = 0; y < grid.Height; ++y)
        if (grid.Cells[column + grid.Width * y].Type == GridCellType::Normal)
            return true;
    return false;
}

void CheckSpawners(SpawnerGrid& spawners, const CellGridData& grid)
{
    const auto columns = static_cast<std::size_t>(grid.Width);
    // The sizes are settled before the loop, which reads these lists by column.
    Require(spawners._spawnerItems.size() == columns, "SpawnerGrid._spawnerItems",
            "there is one for every column");
    Require(spawners._spawnerYPositions.size() == columns, "SpawnerGrid._spawnerYPositions",
            "there is one for every column");
    // Leaving the list out altogether is fine; a list for some columns only is not.
    Require(spawners._preplacedSpawns.empty() || spawners._preplacedSpawns.size() == columns,
            "SpawnerGrid._preplacedSpawns", "there is one list for every column");
    for (int x = 0; x < grid.Width; ++x)
    {
        // Done before the row and the spawner are read below, so that the checks see the column as
        // this leaves it.
        if (!HasPlace(grid, x))
            spawners.RemoveAtIndex(x); // whatever the file says
        const int row = spawners._spawnerYPositions[x];
        // Items enter one row higher than this number. On a board of 9 rows the highest value is
        // 8, and the items then enter at row 9, the first of the extra rows.
        RequireAt(x, row >= SpawnerGrid::NoSpawner && row < grid.Height, "SpawnerGrid._spawnerYPositions",
                  "a column's items enter above a row of the board");
        const auto& spawner = spawners._spawnerItems[x];
        if (!spawner)
            continue;
        // Either colours or power-ups will do. SwitchPinkOff has to run earlier, so that pink is
        // already off when this looks.
        RequireAt(x, !spawner->GetActiveColors().empty() || !spawner->GetActivePowerUps().empty(),
                  "SpawnerGrid._spawnerItems", "a spawner has something to drop");
        // Shorter lists pass; only switches beyond the known colours and power-ups are refused.
        RequireAt(x,
                  spawner->_activeColors.size() <= GridItem::MaxColors &&
                      spawner->_activePowerUps.size() <= powerUps,
                  "SpawnerGrid._spawnerItems",
                  "there is a switch for every colour and power-up, and no other");
    }
}

// Pink, None and AllColors all lie above Yellow. Items other than pieces pass with any colour.
bool IsMissingPiece(GridItemType type, GridColor color)
{
    return type == GridItemType::Piece && color > GridColor::Yellow;
}

void CheckItems(const LevelData& level)
{
    // The place is either a column or a cell, and its type picks the matching RequireAt.
    const auto check = [](auto place, GridItemType type, GridColor color, const char* field)
    {
        // A number from the file that matches no enumerator has an empty name.
        RequireAt(place, !Engine::EnumName(type).empty(), field, "there is no such item");
        RequireAt(place, !IsMissingPiece(type, color), field, "there are no pieces of this colour");
    };
    const CellGridData& grid = *level.Grid;
    // On 9 columns, index 11 is reported as cell (2, 1).
    for (int index = 0; index < static_cast<int>(grid.Cells.size()); ++index)
        for (const auto& item : {grid.Cells[index].Base, grid.Cells[index].Item, grid.Cells[index].Overlay})
            if (item)
                check(GridCoordinate::GetCoord(index, grid.Width), item->Type, item->Color, "Grid.Cells");
    const auto& spawns = level.SpawnerGrid->_preplacedSpawns;
    for (int x = 0; x < static_cast<int>(spawns.size()); ++x)
        for (const SpawnableItem& item : spawns[x])
        {
            check(x, item.type, item.color, "SpawnerGrid._preplacedSpawns");
            // The item above has no colour of its own. Passing None means that a piece is refused
            // here, which CanReach can build on.
            check(x, item.above, GridColor::None, "SpawnerGrid._preplacedSpawns");
        }
}

// Beside a pet board items enter above the topmost place of each column, whatever the file says.
void CheckEntries(const SpawnerGrid& spawners, const CellGridData& grid)
{
    // Does no bounds check: x and y must come from a board and rows that CheckBoard and
    // CheckSpawners have accepted.
    const auto getCell = [&grid](int x, int y) -> const GridCellData&
    { return grid.Cells[x + grid.Width * y]; };
    for (int x = 0; x < grid.Width; ++x)
    {
        const int row = spawners.GetSpawnerYPosition(x);
        if (row == SpawnerGrid::NoSpawner || !spawners._spawnerItems[x])
            continue;
        // Walks down from the spawner's row to the first cell that isn't void; top ends at -1 if
        // there is none.
        int top = row;
        while (top >= 0 && getCell(x, top).Type == GridCellType::Void)
            --top;
        // Null when the spawner's row is the board's top row, because the entry then lies above
        // the stored cells.
        const GridCellData* entry = row + 1 < grid.Height ? &getCell(x, row + 1) : nullptr;
        // With row 6 on a board of 9 rows, the cell in row 7 must be void and at least one in rows
        // 0 to 6 must not be.
        RequireAt(x, top >= 0 && (!entry || entry->Type == GridCellType::Void),
                  "SpawnerGrid._spawnerYPositions", "items enter above the places of their column");
        // A void cell can still carry an item in the file, so being void is not enough.
        RequireAt(GridCoordinate(x, row + 1), !entry || !entry->Item, "Grid.Cells",
                  "an item blocks the entry of its column");
    }
}

// Whether the level has, drops or makes what a goal wants.
bool CanReach(const GoalData& goal, const LevelData& level)
{
    // Colour counts only for pieces; for other items the type decides. A bottle spawner also
    // serves a goal of apples, and a grass spawner one of sand.
    const auto isWanted = [&goal](GridItemType type, GridColor color)
    {
        return type == goal.Type
                   ? type != GridItemType::Piece || color == goal.Color
                   : (type == GridItemType::BottleSpawner && goal.Type == GridItemType::Apple) ||
                         (type == GridItemType::GrassSpawner && goal.Type == GridItemType::Sand);
    };
    const auto holdsWanted = [&](const GridCellData& cell)
    {
        const auto isWantedItem = [&](const std::optional<GridItemData>& item)
        { return item && isWanted(item->Type, item->Color); };
        // A normal cell without an item may get a piece of any colour in play. With a ColorCount
        // of 3 that is red, blue or green, so a goal of yellow pieces isn't met by it.
        const bool isLeftToChance = cell.Type == GridCellType::Normal && !cell.Item;
        return isWantedItem(cell.Base) || isWantedItem(cell.Item) || isWantedItem(cell.Overlay) ||
               (isLeftToChance && goal.Type == GridItemType::Piece &&
                static_cast<int>(goal.Color) < level.Config->ColorCount);
    };
    const auto dropsWanted = [&](const std::optional<SpawnerItem>& spawner)
    {
        return spawner && goal.Type == GridItemType::Piece &&
               std::ranges::count(spawner->GetActiveColors(), goal.Color) > 0;
    };
    // A goal of power-ups is accepted without looking at cells or spawners.
    return HasItemAttribute(goal.Type, GridItemType::PowerUp) ||
           std::ranges::any_of(level.Grid->Cells, holdsWanted) ||
           std::ranges::any_of(level.SpawnerGrid->_spawnerItems, dropsWanted) ||
           std::ranges::any_of(level.SpawnerGrid->GetAllSpawnableItems(),
                               [&](const SpawnableItem& item) {
                                   // The colour belongs to the lower item, but does no harm for
                                   // the one above: CheckItems has ruled out pieces there, and
                                   // other types match without regard to colour.
                                   return isWanted(item.type, item.color) || isWanted(item.above, item.color);
                               });
}

// Picks the variant that the goal's item has most often on the board, counting all three layers.
GridItemConfig FindLook(const GoalData& goal, const CellGridData& grid)
{
    // The entry for Default keeps the map from being empty, so there is a result even if the board
    // holds no such item.
    std::map<GridItemConfig, int> counts{{GridItemConfig::Default, 0}};
    for (const GridCellData& cell : grid.Cells)
        for (const auto* item : {&cell.Base, &cell.Item, &cell.Overlay})
            if (*item && (*item)->Type == goal.Type && (*item)->Color == goal.Color)
                ++counts[(*item)->Config];
    // The first of equal counts wins, and the map is sorted by variant: two of Health1 and two of
    // Health2 give Health1.
    return std::ranges::max_element(counts, {}, &std::pair<const GridItemConfig, int>::second)->first;
}

// There are no pink pieces.
void SwitchPinkOff(SpawnerGrid& spawners)
{
    constexpr auto pink = static_cast<std::size_t>(GridColor::Pink);
    // Switches pink off with a warning and doesn't refuse the level for it. Lists of four switches
    // or fewer have none for pink and stay as they are.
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
    // Inside the struct, LevelTags means the member, so the enum needs its namespace in front.
    const auto has = [this](Switcher::LevelTags tag)
    { return std::ranges::find(LevelTags, tag) != LevelTags.end(); };
    // Hard is looked for first, so a level with both tags counts as Hard.
    if (has(Switcher::LevelTags::Hard))
        return LevelDifficulty::Hard;
    return has(Switcher::LevelTags::SuperHard) ? LevelDifficulty::SuperHard : LevelDifficulty::Normal;
}

LevelData ReadLevel(std::string_view json)
{
    auto level = Engine::FromJson<LevelData>(json);
    // Both must be known to exist before the checks below dereference them.
    Require(level.Grid.has_value(), "Grid", "missing");
    Require(level.Config.has_value(), "Config", "missing");
    CheckBoard(*level.Grid);
    CheckConfig(*level.Config);
    // Comes after CheckBoard, so the default is built from a valid size, and before the spawner
    // checks, which then need no case for a missing grid.
    if (!level.SpawnerGrid)
        level.SpawnerGrid.emplace(level.Grid->Width, level.Grid->Height);
    if (!level.TutorialConfig)
        level.TutorialConfig.emplace();
    // Must precede CheckSpawners and CanReach, or pink would still count as something that a
    // spawner drops.
    SwitchPinkOff(*level.SpawnerGrid);
    CheckSpawners(*level.SpawnerGrid, *level.Grid);
    CheckItems(level);
    // With a pet board, neither the entries nor the reach of the goals is checked.
    if (!level.Config->ZandorMode)
    {
        CheckEntries(*level.SpawnerGrid, *level.Grid);
        for (const GoalData& goal : level.Config->Goals)
            Require(CanReach(goal, level), "Config.Goals.Type", "the level never has what this goal wants");
    }
    // Replaces any look that the goal had before.
    for (GoalData& goal : level.Config->Goals)
        goal.Look = FindLook(goal, *level.Grid);
    // The two boards are turned against each other on nine columns.
    Require(!level.Config->ZandorMode || level.Grid->Width == CellGrid::MaxWidth, "Grid.Width",
            "a level with a pet board has 9 columns");
    // Without ZandorMode a missing PetGrid is accepted.
    Require(!level.Config->ZandorMode || level.PetGrid, "PetGrid", "missing");
    return level;
}

std::string WriteLevel(const LevelData& level)
{
    // Writes the level as it stands; the rules are applied only when ReadLevel reads it back.
    return Engine::ToJson(level);
}

} // namespace Vorsk::Switcher
