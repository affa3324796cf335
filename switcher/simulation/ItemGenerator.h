#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/simulation/ItemRemovalTracker.h"

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;
class GridItem;
class IItemFactory;
class SpawnerGrid;
class SpawnerItem;
struct SwitcherSimulationSettings;

// Brings new items onto the board from above: at most one a column and tick, as soon as the cell above the
// column's spawn row is empty.
class ItemGenerator
{
public:
    ItemGenerator(CellGrid& grid, IItemFactory& items, Core::RandomSource& random, SpawnerGrid& spawners,
                  const SwitcherSimulationSettings& settings);

    void Tick();

    // Once the goals are reached, columns get colours that complete no line, so that the board comes to rest.
    bool IsLessMatchesActive = false;

    // Counted by whoever removes items, until the next refill.
    ItemRemovalTracker Removals;

    // Into any row, the extra ones included.
    GridItem& GenerateNewItem(GridCoordinate coordinate, GridItemType type, GridColor color,
                              GridItemConfig config = GridItemConfig::Default);
    // Not announced yet.
    GridItem& GenerateNewItemWithoutView(GridCoordinate coordinate, GridItemType type, GridColor color,
                                         GridItemConfig config = GridItemConfig::Default);

    Engine::Event<GridCoordinate, GridItem&> ItemGenerated;

private:
    void FillColumn(int column, GridCoordinate entry, SpawnerItem& spawner);
    void GenerateRandomItem(GridCoordinate entry, const SpawnerItem& spawner);
    GridItem& Make(GridCoordinate coordinate, GridItemType type, GridColor color, GridItemConfig config);

    CellGrid& _grid;
    IItemFactory& _items;
    Core::RandomSource& _random;
    SpawnerGrid& _spawners;
    const SwitcherSimulationSettings& _settings;
};

} // namespace Vorsk::Switcher
