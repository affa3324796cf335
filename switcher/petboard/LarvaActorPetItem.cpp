/*
 * Moves a two-column larva one cell per turn and wears it down under hits. Player input sends an
 * Activation, which TryMove answers with a step, a turn on the spot or nothing. Damage goes to
 * TakeHit, which releases butterflies and takes the larva off the board once WearDown reports
 * true. Position and move events refer to the left half.
 */
#include "switcher/petboard/LarvaActorPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/WearDown.h"

namespace Vorsk::Switcher
{

namespace
{

constexpr int butterflies = 5;
constexpr int butterflyDelay = 8;
constexpr int butterflyFlightTicks = 15;

bool CanMoveToCell(const PetGrid& grid, GridCoordinate place)
{
    // Get gives null for a place outside the grid, so the edge of the board stops the larva like
    // an obstacle. Of the path items, only the lowest is asked whether it blocks.
    const PetCell* cell = grid.Get(place);
    return cell && !cell->Pet && !cell->IsPathFull() &&
           !(cell->PathItems[0] && cell->PathItems[0]->BlocksMovement());
}

} // namespace

LarvaActorPetItem::LarvaActorPetItem(PetItemConfig config, GridColor color)
    : MultiZandorItem(PetItemType::Larva, config, color)
{
}

bool LarvaActorPetItem::WillDieFromMissileHit(int damage) const
{
    // Health counts on the root alone, so either half gives the same answer. Damage equal to the
    // remaining health is enough to kill.
    return static_cast<const LarvaActorPetItem&>(Root()).Health <= damage;
}

Engine::Task<> LarvaActorPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    context.Send(*this, {.Op = PetItemOp::Activation});
    co_return;
}

Engine::Task<bool> LarvaActorPetItem::MultiInteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
        co_return TryMove(context);
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    TakeHit(operation, context);
    co_return true;
}

// Turning round takes it a whole turn.
bool LarvaActorPetItem::TryMove(IPetItemContext& context)
{
    const GridCoordinate place = GetCoordinate();
    const auto canMove = [&](Directions direction) {
        // The direction's value is also the offset to the cell to be entered. A larva at column 3
        // covers 3 and 4, so Left looks at 2 and Right at 5.
        return CanMoveToCell(context.GetPetGrid(), {place.X + static_cast<int>(direction), place.Y});
    };
    if (!canMove(_direction))
    {
        // Blocked on both sides, it keeps its direction and raises no event.
        if (canMove(GetOppositeDirection(_direction)))
        {
            OnRotate.Raise();
            _direction = GetOppositeDirection(_direction);
        }
        return false;
    }
    const GridCoordinate target = _direction == Directions::Right ? place.Right() : place.Left();
    // RemoveAndMoveToPositionInGrid leaves the position to its caller, so it is set here. The step
    // is one column, although Right has the value 2.
    PlaceAt(target);
    context.RemoveAndMoveToPositionInGrid(target, *this);
    OnMove.Raise(target);
    return true;
}

void LarvaActorPetItem::TakeHit(PetOperation hit, IPetItemContext& context)
{
    if (!WearDown(*this, hit))
        return;
    // Send skips removed items, so the other half reacts to nothing sent after this.
    for (MultiZandorItem* child : Children)
        child->SetState(PetItemState::Removed);
    // A missile does not say where it comes from.
    const GridCoordinate from =
        hit.InteractingCoordinate.HasValue() ? hit.InteractingCoordinate : GetCoordinate();
    for (int i = 0; i < butterflies; ++i)
        context.OnSpawnSwitcherItem(GridItemType::Butterfly, from, butterflyDelay,
                                    GridItemSpawnFromPetData{nullptr, Type, butterflyFlightTicks, {0, 0}});
    LeaveBoard(context);
}

} // namespace Vorsk::Switcher
