/*
 * Moves an actor along a row above the path and lets it throw on every third turn. Activation runs
 * the step first and the throw second, so the throw starts from the cell it has reached. Both
 * halves wait for animations, and health and the pet's presence are looked up after such waits.
 * Damage runs separately and may take the actor off the board.
 */
#include "switcher/petboard/ParkActorPetItem.h"

#include "core/Random.h"
#include "switcher/items/PetSpace.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/WearDown.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int turnsPerStep = 3;
constexpr int throwAnimationTicks = 5;
constexpr int walnutFlightTicks = 20;
constexpr Engine::Vec2f throwWidth{-1, 1};
constexpr Engine::Vec2f throwHeight{-5, 5};

} // namespace

ParkActorPetItem::ParkActorPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::ParkActor, config, color)
    , Direction(config == PetItemConfig::Value0 ? Directions::Left : Directions::Right)
{
}

Engine::Task<> ParkActorPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    return ActivateAsync(context);
}

Engine::Task<bool> ParkActorPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
    {
        co_await TakeTurnAsync(context);
    }
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    if (WearDown(*this, operation))
        LeaveBoard(context);
    co_return true;
}

Engine::Task<> ParkActorPetItem::TakeTurnAsync(IPetItemContext& context)
{
    // The second turn announces the throw, and the third resets the counter, steps and throws.
    if (++MovesCounter == turnsPerStep - 1)
        OnLoadThrowing.Raise();
    if (MovesCounter < turnsPerStep)
        co_return;
    MovesCounter = 0;
    co_await TryMoveAsync(context);
    co_await TryThrowAsync(context);
}

bool ParkActorPetItem::CanMove(Directions direction, const PetGrid& grid) const
{
    const PetCell* cell = grid.Get(GetNextCell(direction));
    // A null cell means the edge of the board. Items on the path do not matter here, only what
    // else hangs above it.
    return cell && !cell->Above;
}

GridCoordinate ParkActorPetItem::GetNextCell(Directions direction) const
{
    const GridCoordinate place = GetCoordinate();
    // The enum values are the column steps: from column 4, Left gives 3 and Right gives 5.
    return {place.X + static_cast<int>(direction), place.Y};
}

Engine::Task<> ParkActorPetItem::TryMoveAsync(IPetItemContext& context)
{
    const PetGrid& grid = context.GetPetGrid();
    if (!CanMove(Direction, grid))
    {
        const Directions back = GetOppositeDirection(Direction);
        // Blocked ahead, it turns and steps back in the same turn. Blocked on both sides, it
        // raises OnRotate but keeps Direction and stays.
        const bool isFree = CanMove(back, grid);
        if (isFree)
            Direction = back;
        OnRotate.Raise();
        if (!isFree)
            co_return;
    }
    const GridCoordinate target = GetNextCell(Direction);
    PlaceAt(target);
    context.RemoveAndMoveToPositionInGrid(target, *this);
    OnMove.Raise(target);
    co_await context.WaitForTicks(MoveDuration + 1);
    // Checked after the step so that it already faces its next way. At column 0 going left, the
    // next column would be -1, so it turns right now.
    if (!CanMove(Direction, grid))
    {
        Direction = GetOppositeDirection(Direction);
        OnRotate.Raise();
    }
}

Engine::Task<> ParkActorPetItem::TryThrowAsync(IPetItemContext& context)
{
    // Hits may have used up its health while it walked.
    if (Health < 1)
        co_return;
    const GridCoordinate place = GetCoordinate();
    // A pet in the same cell is the target, and the match-3 board is left alone this time.
    if (ZandorItem* pet = context.GetPetGrid().Get(place)->Pet)
    {
        co_await ThrowAtPetAsync(*pet, context);
        co_return;
    }
    const GridCoordinate target = context.OnGetSafeAreaForSpawnInSwitcher(
        ConvertToSwitcherSpaceAbsolute(place), GridItemType::Base, throwWidth, throwHeight);
    // OnLoadThrowing was raised a turn ago, so views must hear that no throw follows.
    if (!target.HasValue())
    {
        OnRetractThrowing.Raise();
        co_return;
    }
    OnThrowSwitcher.Raise();
    co_await context.WaitForTicks(throwAnimationTicks);
    // The value is dropped, but the draw must stay: without it each later number from this source
    // would shift by one.
    context.GetRandom().NextUInt32(); // recorded games have a number here
    context.OnSpawnSwitcherItem(GridItemType::Walnut, place, 0,
                                GridItemSpawnFromPetData{this, Type, walnutFlightTicks, place});
}

Engine::Task<> ParkActorPetItem::ThrowAtPetAsync(ZandorItem& pet, IPetItemContext& context)
{
    const GridCoordinate place = GetCoordinate();
    OnThrowAtPet.Raise(pet);
    co_await context.WaitForTicks(ThrowPetDuration);
    // The cell is read again after the flight: a pet that has left is missed, and one that stands
    // there now is stunned.
    if (ZandorItem* struck = context.GetPetGrid().Get(place)->Pet)
        context.Start(Hold(*struck, StuckTriggerType::Stunned, place, place, context));
}

} // namespace Vorsk::Switcher
