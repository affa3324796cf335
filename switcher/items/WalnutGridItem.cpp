/*
 * Flies a thrown walnut into its column and then takes hits until it is removed. InteractAsync
 * first awaits the whole flight in DropInAsync if the pet board threw the walnut, and only then
 * looks at damage. During the flight the target cell stays in ButterflyActiveTargets, which keeps
 * it reserved, and the target is chosen anew when its piece is gone.
 */
#include "switcher/items/WalnutGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/PetItemType.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/SpecialItemRegisters.h"
#include "switcher/items/ThrownItems.h"

#include <variant>

namespace Vorsk::Switcher
{

namespace
{

constexpr int fullHealth = 2;
constexpr int rowBeyondBoard = 12;

} // namespace

WalnutGridItem::WalnutGridItem(GridItemConfig config)
    : GridItem(GridItemType::Walnut, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, fullHealth}}, "Invalid walnut config."))
{
}

Engine::Task<> WalnutGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
    {
        const auto thrown = std::get<GridItemSpawnFromPetData>(operation.Data);
        co_await DropInAsync(operation.InteractingCoordinate, thrown, context);
    }
    // At health 2 only a power hit counts. At health 1 any hit does, and brings it to 0.
    if (!IsHit(operation.Op) || (Health == fullHealth && !IsPowerHit(operation)))
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        co_await context.RemoveItemAsync(*this);
}

Engine::Task<> WalnutGridItem::DropInAsync(GridCoordinate from, GridItemSpawnFromPetData thrown,
                                           IInteractionContext& context)
{
    OnPreSpawn.Raise();
    if (thrown.CreatorType == PetItemType::ParkActor)
        Parent = thrown.CreatorItem;

    const CellGrid& grid = context.GetCellGrid();
    auto& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    const int column = GetStartParentColumn(grid, thrown.Coordinate.X);
    const GridCoordinate first = FindTargetInParentColumn(context, column, {.Reach = 1});
    if (!first.HasValue())
    {
        // No cell is free, so the walnut flies out and never joins the grid.
        OnSpawn.Raise(from, {from.X, rowBeyondBoard}, thrown.Tick, false);
        co_return;
    }
    reserved.insert(first);
    OnSpawn.Raise(from, first, thrown.Tick, false);

    GridCoordinate target = first;
    bool isRedirected = false;
    // The target is checked after each tick, as the board goes on changing during the flight. A
    // lost target gives up its reservation before the search, and the new one may not lie below
    // first.Y.
    for (int i = 0; i < thrown.Tick; ++i)
    {
        context.PreventIdleState(0);
        co_await context.WaitForTicks(1);
        if (HoldsFreePiece(grid, target))
            continue;
        reserved.erase(target);
        target = FindTargetInParentColumn(context, column, {.Reach = 1, .MinimumY = first.Y});
        isRedirected = true;
        if (target.HasValue())
            reserved.insert(target);
    }
    if (!target.HasValue())
    {
        OnSpawn.Raise(first, {first.X, rowBeyondBoard}, thrown.Tick, true);
        co_return;
    }
    // The second flight starts at the first target and is shorter: 9 ticks become 6.
    if (isRedirected)
        OnSpawn.Raise(first, target, static_cast<int>(static_cast<float>(thrown.Tick) / 1.5f), true);
    // The reservation ends only as the walnut takes the cell.
    reserved.erase(target);
    InsertItemIntoGrid(context, *this, target);
}

} // namespace Vorsk::Switcher
