/*
 * Refills the board column by column. Each tick looks at the cell above every spawner's row and,
 * where it holds no item, takes the next entry of the column's queue, draws a random item or, when
 * few matches are wanted, queues a colour chosen by prediction. New items get their place and
 * starting speed in Make, and a cell is filled before ItemGenerated is raised, so listeners find
 * the item on the grid. GenerateNewItem also serves callers outside the tick, such as ItemRemover
 * with its power-ups.
 */
#include "switcher/simulation/ItemGenerator.h"

#include "core/Random.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/SpawnerGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/simulation/PredictedBoard.h"

namespace Vorsk::Switcher
{

ItemGenerator::ItemGenerator(CellGrid& grid, IItemFactory& items, Core::RandomSource& random,
                             SpawnerGrid& spawners, const SwitcherSimulationSettings& settings)
    : _grid(grid)
    , _items(items)
    , _random(random)
    , _spawners(spawners)
    , _settings(settings)
{
    // Has to come before the first Tick, which already draws from the spawners.
    _spawners.GenerateColorsToBeRandomized();
}

void ItemGenerator::Tick()
{
    for (int column = 0; column < _grid.Width(); ++column)
    {
        if (!_spawners.HasSpawner(column))
            continue;
        // With a spawner in row 8 the item enters in row 9. While it still lies there the column
        // gets no other one.
        const GridCoordinate entry(column, _spawners.GetSpawnerYPosition(column) + 1);
        const GridCell* cell = _grid.GetFullGrid(entry);
        if (!cell || cell->Item)
            continue;
        if (SpawnerItem* spawner = _spawners.GetAtIndex(column))
            FillColumn(column, entry, *spawner);
    }
    // Cleared even when some columns were blocked: the counts never carry over to the next tick.
    Removals.ClearCachedSpawnPositions();
}

void ItemGenerator::FillColumn(int column, GridCoordinate entry, SpawnerItem& spawner)
{
    auto& queue = spawner.PrePlacedItems;
    if (queue.empty() || queue.front().IsEmpty())
    {
        if (!queue.empty())
            queue.pop_front();
        // Without a suitable colour nothing is queued, and the column, still empty at its entry,
        // asks again in the next tick.
        if (!IsLessMatchesActive)
            return GenerateRandomItem(entry, spawner);
        // Chosen in this tick, placed in the next.
        if (const auto color = PredictedBoard(_grid, _spawners).ChooseColorFor(column, spawner, _random))
            queue.push_back({GridItemType::Piece, *color, {}, {}, {}});
        return;
    }

    // The overlay of an earlier item may still wait here to go on with the next one.
    if (queue.front().above != GridItemType::None && _grid.GetFullGrid(entry)->Overlay)
        return GenerateRandomItem(entry, spawner);

    // Copied, because pop_front destroys the entry that is still read below.
    const SpawnableItem next = queue.front();
    queue.pop_front();
    if (next.type != GridItemType::None)
        GenerateNewItem(entry, next.type, next.color, next.config);
    else
        GenerateRandomItem(entry, spawner);
    // An entry with an overlay but no type of its own gets a random item underneath.
    if (next.above != GridItemType::None)
    {
        GridItem& overlay = Make(entry, next.above, GridColor::None, next.aboveConfig);
        _grid.Edit(entry)->Overlay = &overlay;
        ItemGenerated.Raise(entry, overlay);
    }
}

void ItemGenerator::GenerateRandomItem(GridCoordinate entry, const SpawnerItem& spawner)
{
    const SpawnerItem::Spawn spawn = spawner.NextRandomItem(_random);
    GenerateNewItem(entry, spawn.Type, spawn.Color);
}

GridItem& ItemGenerator::Make(GridCoordinate coordinate, GridItemType type, GridColor color,
                              GridItemConfig config)
{
    GridItem& item = _items.Create(type, color, config);
    item.PlaceAt(coordinate);
    item.Velocity = {0, _settings.DefaultSpawnerGravity};
    return item;
}

GridItem& ItemGenerator::GenerateNewItemWithoutView(GridCoordinate coordinate, GridItemType type,
                                                    GridColor color, GridItemConfig config)
{
    GridItem& item = Make(coordinate, type, color, config);
    // Without a cell at the coordinate the item is still created and returned, but the grid does
    // not hold it.
    if (GridCell* cell = _grid.Edit(coordinate))
        cell->Item = &item;
    return item;
}

GridItem& ItemGenerator::GenerateNewItem(GridCoordinate coordinate, GridItemType type, GridColor color,
                                         GridItemConfig config)
{
    GridItem& item = GenerateNewItemWithoutView(coordinate, type, color, config);
    ItemGenerated.Raise(coordinate, item);
    return item;
}

} // namespace Vorsk::Switcher
