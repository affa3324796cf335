/*
 * Counts down the hits on a spawner and, with the last one, removes its block and spreads Sand
 * over a 4 x 4 area. SpreadGrass splits the cells into bare ones, which each get a delayed growth
 * task, and those with a base, which lower the Sand goal at once. The growth task looks at its
 * cell again before it creates anything.
 */
#include "switcher/items/GrassSpawnerGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/items/Goals.h"
#include "switcher/items/ItemReactions.h"

#include <vector>

namespace Vorsk::Switcher
{

namespace
{

constexpr int growthTicks = 12;

bool TakesGrass(const GridCell& cell)
{
    // An empty cell takes grass too; only a void or an item of a fixed type keeps it out.
    return !cell.IsVoid() && !(cell.Item && IsTypeFixed(cell.Item->Type));
}

} // namespace

GrassSpawnerGridItem::GrassSpawnerGridItem(GridItemConfig config)
    : MultiGridItem(GridItemType::GrassSpawner, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, MaxHealth}},
                        Refusal("Invalid grass spawner config: ", config)))
{
    OneInteractionPerIndex = true;
}

Engine::Task<> GrassSpawnerGridItem::MultiInteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (!IsHit(operation.Op))
        co_return;
    --Health;
    OnHit.Raise();
    if (Health > 0)
        co_return;
    // The block goes before the spreading, which passes over cells with items of a fixed type.
    RemoveBlock(*this, context);
    SpreadGrass(context);
}

int GrassSpawnerGridItem::CalculateGrassArea(const CellGrid& grid) const
{
    int count = 0;
    for (int dx = -1; dx <= 2; ++dx)
        for (int dy = -2; dy <= 1; ++dy)
        {
            const GridCell* cell = grid.Get(GridCoordinate(Position) + GridCoordinate(dx, dy));
            count += cell && TakesGrass(*cell);
        }
    return count;
}

void GrassSpawnerGridItem::SpreadGrass(IInteractionContext& context)
{
    const GridCoordinate corner(Position);
    // All cells are sorted before anything is started, so that no growth or goal change can affect
    // the sorting. With 12 usable cells, 5 of them with a base, 7 tasks start and the goal is
    // lowered 5 times.
    std::vector<GridCoordinate> bare;
    int grown = 0;
    for (int dx = -1; dx <= 2; ++dx)
        for (int dy = -1; dy <= 2; ++dy)
        {
            const GridCoordinate place = corner + GridCoordinate(dx, dy);
            const GridCell* cell = context.GetCellGrid().Get(place);
            if (!cell || !TakesGrass(*cell))
                continue;
            if (cell->Base)
                ++grown;
            else
                bare.push_back(place);
        }
    for (const GridCoordinate cell : bare)
        context.Start(SpawnGrassAsync(cell, context));
    for (int i = 0; i < grown; ++i)
        context.GetGoalsHandler().TryDecrementGoal(GridItemType::Sand, GridColor::None);
}

Engine::Task<> GrassSpawnerGridItem::SpawnGrassAsync(GridCoordinate cell, IInteractionContext& context)
{
    OnSpawnGrass.Raise(cell);
    co_await context.WaitForTicks(growthTicks);
    // Another spawner nearby may have filled the cell during the 12 ticks. Then no second base is
    // created, and the goal is lowered as for a cell that had one from the start.
    if (context.GetCellGrid().GetFullGrid(cell)->Base)
        context.GetGoalsHandler().TryDecrementGoal(GridItemType::Sand, GridColor::None);
    else
        context.CreateBaseInstant(cell, GridItemType::Sand, GridItemConfig::Health2);
}

} // namespace Vorsk::Switcher
