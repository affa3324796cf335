#pragma once

#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <deque>
#include <optional>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;

// An item that a column drops before the random ones. Without a type the column's own rule chooses.
struct SpawnableItem
{
    GridItemType type = GridItemType::None;
    GridColor color = GridColor::Red;
    GridItemConfig config = GridItemConfig::Default;
    GridItemType above = GridItemType::None; // an overlay placed on it
    GridItemConfig aboveConfig = GridItemConfig::Default;

    bool IsEmpty() const { return type == GridItemType::None && above == GridItemType::None; }
};
BOOST_DESCRIBE_STRUCT(SpawnableItem, (), (type, color, config, above, aboveConfig))

// What may enter one column from above.
class SpawnerItem
{
public:
    // Switches by colour, and by power-up as GetIndexOfPowerUp numbers them.
    std::vector<bool> _activeColors{true, true, true, true, false};
    std::vector<bool> _activePowerUps{false, false, false, false, false};
    BOOST_DESCRIBE_CLASS(SpawnerItem, (), (_activeColors, _activePowerUps), (), ())

    std::vector<GridColor> GetActiveColors() const;
    std::vector<GridItemType> GetActivePowerUps() const;

    // One switch each; the one of None is nobody's.
    bool GetColor(GridColor color) const { return _activeColors.at(static_cast<std::size_t>(color)); }
    void SetColor(GridColor color, bool isActive);
    bool GetPowerUp(int index) const { return _activePowerUps.at(index); }
    void SetPowerUp(GridItemType type, bool isActive);

    void GenerateColorsToBeRandomized();

    struct Spawn
    {
        GridItemType Type = GridItemType::Piece;
        GridColor Color = GridColor::None;
    };
    // One draw, in which every active colour and power-up is equally likely.
    Spawn NextRandomItem(Core::RandomSource& random) const;

    std::deque<SpawnableItem> PrePlacedItems;

private:
    std::vector<GridColor> _randomColors;
    std::vector<GridItemType> _randomItems;
};

// The level's spawners, one a column, and what each drops first.
class SpawnerGrid
{
public:
    static constexpr int NoSpawner = -1;

    SpawnerGrid() = default;
    // A default spawner for every column, at the top row, and so many empty places for what it drops first.
    SpawnerGrid(int width, int height, int aboveHeight = 0);

    std::vector<std::optional<SpawnerItem>> _spawnerItems;
    std::vector<int> _spawnerYPositions;
    std::vector<std::vector<SpawnableItem>> _preplacedSpawns; // by column, the first to drop first
    BOOST_DESCRIBE_CLASS(SpawnerGrid, (), (_spawnerItems, _spawnerYPositions, _preplacedSpawns), (), ())

    // Null for a column without a spawner.
    SpawnerItem* GetAtIndex(int column);
    int GetSpawnerYPosition(int column) const
    {
        const bool exists = column >= 0 && column < static_cast<int>(_spawnerYPositions.size());
        return exists ? _spawnerYPositions[column] : NoSpawner;
    }
    // The column must exist.
    void SetAtIndex(int column, SpawnerItem spawner, int y);
    void SetSpawnerYPosition(int column, int y) { _spawnerYPositions.at(column) = y; }
    void RemoveAtIndex(int column);
    void AutoFillAllPositionsForTest(int gridHeight);

    // How many items each column can drop first.
    int GetCurrentPrePlacedHeight() const;
    void ResizeExtraSpawn(int newHeight);

    bool HasSpawner(int column) const { return GetSpawnerYPosition(column) != NoSpawner; }

    // To be called once, before the level starts.
    void GenerateColorsToBeRandomized();
    std::vector<SpawnableItem> GetAllSpawnableItems() const;

    void FlipSpawnerGrid();
    void AdjustSpawnerPositionsForPet(const CellGrid& grid);
};

} // namespace Vorsk::Switcher
