/*
 * Runs a ladybug that lies over an item as an overlay. It flies in from the pet board to a cell
 * found with the random source, or takes hits until its health is gone and the overlay is removed.
 * The flight keeps its target in a set shared through the special item registers, and looks for
 * another if the first is not valid on arrival.
 */
#include "switcher/items/LadybugGridItem.h"

#include "core/Debug.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <variant>

namespace Vorsk::Switcher
{

LadybugGridItem::LadybugGridItem(GridItemConfig config)
    : GridItem(GridItemType::LadyBug, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, 2}, {GridItemConfig::Health1, 1}},
                        "Invalid ladybug config."))
{
}

Engine::Task<> LadybugGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // Data must hold the ticks of the flight as an int here; std::get throws for anything else.
    if (operation.Op == GridItemOp::SpawnedFromPet)
        co_await FlyInAsync(operation.InteractingCoordinate, std::get<int>(operation.Data), context);
    else if ((IsHit(operation.Op) || operation.Op == GridItemOp::FullOverlayDamage) && Health > 0)
        TakeHit(operation.TargetCoordinate, context);
}

void LadybugGridItem::TakeHit(GridCoordinate cell, IInteractionContext& context)
{
    OnHit.Raise();
    --Health;
    // From the default 2, the first hit stops here with 1 left and the second goes on to the
    // removal.
    if (Health > 0)
        return;
    OnRemove.Raise();
    RemoveOverlay(cell, context);
}

Engine::Task<> LadybugGridItem::FlyInAsync(GridCoordinate from, int ticks, IInteractionContext& context)
{
    CellGrid& grid = context.GetCellGrid();
    CoordinateSet& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    GridCoordinate target = GetAnyValidItem(grid, context.GetRandom(), reserved);
    if (!target.HasValue())
    {
        OnHit.Raise();
        co_return;
    }
    reserved.insert(target);
    OnSpawn.Raise(from, target, ticks);
    co_await context.WaitForTicks(ticks);
    // Pairs with the insert above; without it the cell would stay claimed after the flight.
    reserved.erase(target);

    if (!CheckPositionForValidItem(grid, target))
    {
        target = GetAnyValidItem(grid, context.GetRandom(), reserved);
        // Whole division: after a flight of 20 ticks the detour is given 6.
        OnSpawn.Raise(from, target, ticks / 3);
    }
    if (grid.IsInsideGrid(target))
    {
        PlaceAt(target);
        grid.Edit(target)->Overlay = this;
    }
    else
        Debug::LogError("A ladybug has no cell to land on: " + target.ToString());
}

} // namespace Vorsk::Switcher
