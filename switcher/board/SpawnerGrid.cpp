/*
 * Keeps, for each column, an optional spawner, the row where it sits and the items it drops first,
 * in three vectors that share the column as index. GenerateColorsToBeRandomized turns the switches
 * of each spawner into lists and queues the column's first items in it. NextRandomItem draws from
 * those lists, so a switch changed afterwards has no effect on the draws.
 */
#include "switcher/board/SpawnerGrid.h"

#include "core/Random.h"
#include "switcher/board/CellGrid.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

// A switch's position is the colour's number: the default switches give colours 0 to 3.
std::vector<GridColor> SpawnerItem::GetActiveColors() const
{
    std::vector<GridColor> colors;
    for (std::size_t color = 0; color < _activeColors.size(); ++color)
        if (_activeColors[color])
            colors.push_back(static_cast<GridColor>(color));
    return colors;
}

// Switch 0 stands for the type right after GridItemType::PowerUp, switch 1 for the next, so the
// enum must keep the power-ups together and in this order.
std::vector<GridItemType> SpawnerItem::GetActivePowerUps() const
{
    std::vector<GridItemType> powerUps;
    for (std::size_t index = 0; index < _activePowerUps.size(); ++index)
        if (_activePowerUps[index])
            powerUps.push_back(
                static_cast<GridItemType>(static_cast<int>(GridItemType::PowerUp) + index + 1));
    return powerUps;
}

void SpawnerItem::GenerateColorsToBeRandomized()
{
    _randomColors = GetActiveColors();
    _randomItems = GetActivePowerUps();
}

// One index runs over both lists: with 4 colours and 1 power-up, 0 to 3 pick a colour and 4 picks
// item 4 - 4 = 0. The lists must have been generated and may not both be empty.
SpawnerItem::Spawn SpawnerItem::NextRandomItem(Core::RandomSource& random) const
{
    const std::size_t index = Core::PickIndex(random, _randomColors.size() + _randomItems.size());
    if (index < _randomColors.size())
        return {GridItemType::Piece, _randomColors[index]};
    return {_randomItems[index - _randomColors.size()], GridColor::None};
}

// None is ignored, while a colour beyond the switches throws std::out_of_range.
void SpawnerItem::SetColor(GridColor color, bool isActive)
{
    if (color != GridColor::None)
        _activeColors.at(static_cast<std::size_t>(color)) = isActive;
}

void SpawnerItem::SetPowerUp(GridItemType type, bool isActive)
{
    if (type != GridItemType::None)
        _activePowerUps.at(GetIndexOfPowerUp(type)) = isActive;
}

SpawnerGrid::SpawnerGrid(int width, int height, int aboveHeight)
    : _spawnerItems(width, SpawnerItem())
    , _spawnerYPositions(width, height - 1)
    , _preplacedSpawns(width, std::vector<SpawnableItem>(aboveHeight))
{
}

// The pointer leads into the vector itself, so don't keep it across RemoveAtIndex or a flip.
SpawnerItem* SpawnerGrid::GetAtIndex(int column)
{
    const bool exists =
        column >= 0 && column < static_cast<int>(_spawnerItems.size()) && _spawnerItems[column];
    return exists ? &*_spawnerItems[column] : nullptr;
}

void SpawnerGrid::SetAtIndex(int column, SpawnerItem spawner, int y)
{
    _spawnerItems.at(column) = std::move(spawner);
    SetSpawnerYPosition(column, y);
}

void SpawnerGrid::RemoveAtIndex(int column)
{
    _spawnerItems.at(column).reset();
    // HasSpawner looks at the row alone, so it has to be reset together with the spawner.
    SetSpawnerYPosition(column, NoSpawner);
}

void SpawnerGrid::AutoFillAllPositionsForTest(int gridHeight)
{
    std::ranges::fill(_spawnerItems, SpawnerItem());
    std::ranges::fill(_spawnerYPositions, gridHeight);
}

int SpawnerGrid::GetCurrentPrePlacedHeight() const
{
    // The first column speaks for all, which holds as long as they have equal lengths.
    return _preplacedSpawns.empty() ? 0 : static_cast<int>(_preplacedSpawns.front().size());
}

void SpawnerGrid::ResizeExtraSpawn(int newHeight)
{
    for (auto& column : _preplacedSpawns)
        column.resize(newHeight);
}

void SpawnerGrid::GenerateColorsToBeRandomized()
{
    for (std::size_t column = 0; column < _spawnerItems.size(); ++column)
    {
        if (!_spawnerItems[column])
            continue;
        _spawnerItems[column]->GenerateColorsToBeRandomized();
        // This appends, so a second call would queue the items twice. Empty places are copied too
        // and keep their turn in the order.
        if (column < _preplacedSpawns.size())
            std::ranges::copy(_preplacedSpawns[column],
                              std::back_inserter(_spawnerItems[column]->PrePlacedItems));
    }
}

std::vector<SpawnableItem> SpawnerGrid::GetAllSpawnableItems() const
{
    std::vector<SpawnableItem> items;
    for (const auto& column : _preplacedSpawns)
        items.insert(items.end(), column.begin(), column.end());
    return items;
}

// All three vectors turn together, so that a spawner keeps its row and its items: of 9 columns,
// column 0 becomes column 8.
void SpawnerGrid::FlipSpawnerGrid()
{
    std::ranges::reverse(_spawnerItems);
    std::ranges::reverse(_spawnerYPositions);
    std::ranges::reverse(_preplacedSpawns);
}

void SpawnerGrid::AdjustSpawnerPositionsForPet(const CellGrid& grid)
{
    for (std::size_t column = 0; column < _spawnerYPositions.size(); ++column)
        _spawnerYPositions[column] = grid.GetPetValidSpawnPosition(static_cast<int>(column));
}

} // namespace Vorsk::Switcher
