/*
 * Takes a key through two trips, one per operation that InteractAsync answers. Thrown from the pet
 * board, the key picks a cell in the column below its lock, announces the flight, waits it out and
 * then takes the place of a free piece there. On ReachedFloor it leaves the grid and, after a
 * short flight, opens the lock. Parent links the two trips: it is set when the key is thrown and
 * read again when the key flies back.
 */
#include "switcher/items/LockObstacleKeyGridItem.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/PetItemType.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/SpecialItemRegisters.h"
#include "switcher/items/ThrownItems.h"

#include <variant>

namespace Vorsk::Switcher
{

namespace
{

constexpr int flightToLockTicks = 16;
constexpr int retryTicks = 3;
constexpr int reach = 4;

// Whether the cell will hold a piece again once everything has come to rest.
bool ShouldWaitForStableItem(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    // An empty cell, a falling item of whatever type or a piece counts. A resting item of another
    // type, a missing cell or a NonInteractable one gives false, which makes DropInAsync search
    // for another cell.
    return cell && !cell->NonInteractable &&
           (!cell->Item || cell->Item->IsFalling() || cell->Item->Type == GridItemType::Piece);
}

} // namespace

LockObstacleKeyGridItem::LockObstacleKeyGridItem(GridItemConfig config)
    : GridItem(GridItemType::LockObstacleKey, config, GridColor::None)
{
}

Engine::Task<> LockObstacleKeyGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::ReachedFloor)
        co_await FlyToLockAsync(context);
    else if (operation.Op == GridItemOp::SpawnedFromPet)
    {
        const auto thrown = std::get<GridItemSpawnFromPetData>(operation.Data);
        co_await DropInAsync(operation.InteractingCoordinate, thrown, context);
    }
}

Engine::Task<> LockObstacleKeyGridItem::FlyToLockAsync(IInteractionContext& context)
{
    ReachedFloor = true;
    OnFlyAway.Raise();
    // Started but not awaited, so the removal runs alongside the flight. A key without a lock
    // leaves the grid here as well and then stops.
    context.Start(context.RemoveItemAsync(*this, KeepView));
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    if (!Parent || !pet)
        co_return;
    context.PreventIdleState(2.4f);
    co_await context.WaitForTicks(flightToLockTicks);
    pet->OpenLock(*Parent);
}

Engine::Task<> LockObstacleKeyGridItem::DropInAsync(GridCoordinate from, GridItemSpawnFromPetData thrown,
                                                    IInteractionContext& context)
{
    if (thrown.CreatorType == PetItemType::LockObstacle)
        Parent = thrown.CreatorItem;
    OnPreSpawn.Raise(from);
    const IPetInteractionContext* pet = context.GetPetInteractionContext();
    if (!Parent || !pet)
        co_return;

    const CellGrid& grid = context.GetCellGrid();
    auto& reserved = context.GetSpecialItemRegisters().ButterflyActiveTargets;
    const int column = GetStartParentColumn(grid, pet->GetPosition(*Parent).x);
    ColumnSearch search{.Reach = reach, .MoveToBottom = true, .ForceAllUntouchable = true};
    GridCoordinate first = FindTargetInParentColumn(context, column, search);
    // OnSpawn has to name a cell, so the flight isn't announced until the search finds one; it is
    // repeated every 3 ticks.
    while (!first.HasValue())
    {
        co_await context.WaitForTicks(retryTicks);
        first = FindTargetInParentColumn(context, column, search);
    }
    // From here until landing the register holds one cell for this key: a change of target swaps
    // the entry, and it is erased just before the insertion.
    reserved.insert(first);
    OnSpawn.Raise(from, first, thrown.Tick, false);
    // Covers the same span as the wait below, in seconds: a Tick of 20 blocks the idle state for
    // 21 fixed steps.
    context.PreventIdleState(context.GetSettings().FixedDeltaTime * static_cast<float>(thrown.Tick + 1));
    co_await context.WaitForTicks(thrown.Tick + 1);

    // A cell that is only in motion is worth waiting for; one that something else has taken is given up.
    GridCoordinate target = first;
    search.ForceAllUntouchable = false;
    while (!HoldsFreePiece(grid, target))
    {
        // Null means staying with the present target, either because it may still settle or
        // because the column offers nothing else.
        const GridCoordinate other = ShouldWaitForStableItem(grid, target)
                                         ? GridCoordinate::Null
                                         : FindTargetInParentColumn(context, column, search);
        if (other.HasValue())
        {
            reserved.erase(target);
            reserved.insert(other);
            target = other;
        }
        if (!HoldsFreePiece(grid, target))
            co_await context.WaitForTicks(retryTicks);
    }
    reserved.erase(target);
    // Raised once however often the target changed, and from the first cell, since that is where
    // the announced flight ended.
    if (target != first)
        OnSpawn.Raise(first, target, thrown.Tick, true);
    InsertItemIntoGrid(context, *this, target);
    // A key that lands on the floor already has its way down behind it, so it requests the
    // operation that sends it to the lock.
    if (IsAtFloor(grid, target))
        context.AddProcessRequest(target, this, target, GridItemOp::ReachedFloor);
}

} // namespace Vorsk::Switcher
