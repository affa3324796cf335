/*
 * Counts hits down to a volley and measures each throw against what the bottle goal still wants.
 * Bottles fly as separate tasks that overlap, so ActiveMilkBottleTargets in the shared registers
 * records the cells they are heading for. Free targets and open demand are both judged with that
 * record, because bottles in the air are not on the board yet. Demand is checked before a volley,
 * before each landing attempt and after the volley, since other spawners may meet it in between.
 */
#include "switcher/items/BottleSpawnerGridItem.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/AppleGridItem.h"
#include "switcher/items/Goals.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/SpecialItemRegisters.h"
#include "switcher/items/ThrownItems.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int hitsPerVolley = 4;
constexpr int bottlesPerVolley = 3;
constexpr int throwTicks = 20;
constexpr int bounceTicks = 15;

int CountFlyingBottles(IInteractionContext& context)
{
    return static_cast<int>(context.GetSpecialItemRegisters().ActiveMilkBottleTargets.size());
}

// Bottles lie on the board as items of type Apple. A cell that one is flying to counts as taken,
// which keeps two bottles from heading for the same piece.
bool HasOrGetsBottle(GridCoordinate cell, IInteractionContext& context)
{
    const GridItem* item = context.GetCellGrid().GetItem(cell);
    return (item && item->Type == GridItemType::Apple) ||
           context.GetSpecialItemRegisters().ActiveMilkBottleTargets.contains(cell);
}

} // namespace

BottleSpawnerGridItem::BottleSpawnerGridItem(GridItemConfig config)
    : GridItem(GridItemType::BottleSpawner, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, hitsPerVolley}},
                        Refusal("Invalid bottle spawner config: ", config)))
{
}

Engine::Task<> BottleSpawnerGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // Once disabled, a spawner answers any operation with the event alone and counts no more hits.
    if (Disabled)
        OnStateFlip.Raise();
    else if (IsHit(operation.Op))
    {
        // From 4, the first three hits leave 3, 2 and 1 and only raise OnHit; the fourth throws.
        --Health;
        if (Health > 0)
            OnHit.Raise();
        else
            co_await ThrowVolleyAsync(context);
    }
}

Engine::Task<> BottleSpawnerGridItem::ThrowVolleyAsync(IInteractionContext& context)
{
    const int missing = GoalValuesLeft(context);
    // A volley that can cover the rest switches the spawners off before it flies. With 3 missing,
    // three bottles still follow; with 5, the spawner reloads and throws three.
    if (missing <= bottlesPerVolley)
        DisableAllBottleSpawners(context);
    else
    {
        Health = hitsPerVolley;
        OnHit.Raise();
    }
    co_await context.WaitFor(0.05f);
    const auto pickPiece = [&context]
    {
        return GetAnyValidStoneThrowItem(context.GetCellGrid(), context.GetRandom(),
                                         context.GetSpecialItemRegisters().ButterflyActiveTargets);
    };
    // Uses the count from before the waits. With 2 missing two bottles fly, and with zero or less
    // none do.
    for (int i = 0; i < std::min(missing, bottlesPerVolley); ++i)
    {
        // Flights overlap: the next bottle starts 3 ticks later, while a throw takes 20.
        context.Start(SpawnAndMoveToCellPosition(pickPiece, context));
        co_await context.WaitForTicks(3);
    }
    co_await context.WaitFor(0.5f);

    // Bottles in the air count as delivered: 2 wanted and 2 flying leave 0, which switches the
    // spawners off.
    if (GoalValuesLeft(context) - CountFlyingBottles(context) < 1 || Disabled)
        DisableAllBottleSpawners(context);
    else
        co_await context.WaitForTicks(5);
    if (Disabled || Health == 0)
        OnStateFlip.Raise();
}

// Where its piece has gone when it lands, the bottle bounces on.
Engine::Task<> BottleSpawnerGridItem::SpawnAndMoveToCellPosition(std::function<GridCoordinate()> validCoord,
                                                                 IInteractionContext& context)
{
    const GridCoordinate spawner = ToGridCoord(Position);
    // Holds the last cell aimed at. If the piece on A is gone at landing, the next flight starts
    // from A and not from the spawner.
    GridCoordinate from = spawner;
    const auto land = [&](GridCoordinate target) -> Engine::Task<bool>
    {
        // True ends the search although nothing has landed; false below asks for another cell.
        if (GoalValuesLeft(context) <= CountFlyingBottles(context))
            co_return true; // nobody wants another one
        if (HasOrGetsBottle(target, context))
            co_return false;
        co_return co_await FlyAsync(std::exchange(from, target), target, context);
    };
    // The callbacks refer to locals of this coroutine, so the call must be awaited here and not
    // merely started.
    co_await Switcher::SpawnAndMoveToCellPosition(context, {.Spawner = *this,
                                                            .ValidCoord = std::move(validCoord),
                                                            .OnSpawn = [&](GridCoordinate target, int ticks)
                                                            { OnSpawnBottle.Raise(spawner, target, ticks); },
                                                            .Land = land});
}

Engine::Task<> BottleSpawnerGridItem::SpecialBottleSpawnLogic(GridCoordinate target,
                                                              IInteractionContext& context)
{
    // The bounds are tested first because the later tests look into the cell. There is one attempt
    // only: if the piece disappears during the flight, the bottle does not bounce.
    if (context.GetCellGrid().IsInsideGrid(target) && GoalValuesLeft(context) > CountFlyingBottles(context) &&
        !HasOrGetsBottle(target, context))
    {
        co_await FlyAsync(ToGridCoord(Position), target, context);
    }
}

// False when there was no piece to land on.
Engine::Task<bool> BottleSpawnerGridItem::FlyAsync(GridCoordinate from, GridCoordinate target,
                                                   IInteractionContext& context)
{
    const GridCoordinate spawner = ToGridCoord(Position);
    // Any start other than the spawner's own cell makes it a bounce, with a shorter flight and its
    // own event.
    const bool isBounce = from != spawner;
    const int ticks = isBounce ? bounceTicks : throwTicks;
    auto& flying = context.GetSpecialItemRegisters().ActiveMilkBottleTargets;
    // Entered before the wait, so bottles that choose a target meanwhile see this cell as taken.
    flying.insert(target);
    (isBounce ? OnSpawnBottleSnap : OnSpawnBottle).Raise(from, target, ticks);
    // Where it lands it may take a move away.
    context.PreventIdleState(context.GetSettings().FixedDeltaTime * static_cast<float>(ticks + 1));
    co_await context.WaitForTicks(ticks);
    // The entry goes whether or not a piece is left. Nothing waits between here and the
    // replacement, so no other task finds the bottle missing from both counts.
    flying.erase(target);
    if (!HoldsFreePiece(context.GetCellGrid(), target))
        co_return false;

    GridItem& bottle =
        context.ReplaceItem(target, GridItemType::Apple, GridItemConfig::Health2, GridItemState::None);
    // Only a direct throw reports its landing; the flag is true when the bottle flew towards
    // smaller X.
    if (!isBounce)
        static_cast<AppleGridItem&>(bottle).OnLand.Raise(target.X < from.X);
    co_return true;
}

int BottleSpawnerGridItem::GoalValuesLeft(IInteractionContext& context)
{
    // Without a bottle goal this stays 0, so the result is zero or negative and no bottle is
    // thrown.
    int wanted = 0;
    for (const Goal& goal : context.GetGoalsHandler().GetCurrentGoalItems())
        if (goal.Type == GridItemType::Apple)
            wanted = goal.Amount;
    const CellGrid& grid = context.GetCellGrid();
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridItem* item = grid.GetAtIndex(index).Item;
        // The test counts as 1 or 0: a goal of 5 with 3 bottles on the board leaves 2. Flying
        // bottles are not included, so callers subtract them where it matters.
        wanted -= item && item->Type == GridItemType::Apple;
    }
    return wanted;
}

void BottleSpawnerGridItem::DisableAllBottleSpawners(IInteractionContext& context)
{
    const CellGrid& grid = context.GetCellGrid();
    for (int x = 0; x < grid.Width(); ++x)
        for (int y = 0; y < grid.Height(); ++y)
            if (auto* spawner = dynamic_cast<BottleSpawnerGridItem*>(grid.GetItem({x, y})))
            {
                // The event is chosen before Disabled is set; otherwise spawners that are only now
                // switching off would report that they were off already.
                spawner->Health = 0;
                (spawner->Disabled ? spawner->OnStateSet : spawner->OnStateFlip).Raise();
                spawner->Disabled = true;
            }
}

} // namespace Vorsk::Switcher
