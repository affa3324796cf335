/*
 * Runs a mushroom over two columns that pops up after a quiet turn, unless a barrel holds it down,
 * and catches a pet on either half. The parent acts for all parts: it sends itself the Activation,
 * tests both cells in TryPopUp and passes its up or down state on to the children.
 */
#include "switcher/petboard/BigMushroomPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxHealth = 80;
constexpr float turnDelay = 1;

bool HasBarrelOnTop(const PetCell& cell)
{
    const auto isBarrel = [](const ZandorItem* item)
    { return item && item->Type == PetItemType::SmokeBarrel; };
    // PathItems[0] is not looked at, so a barrel there does not count.
    return isBarrel(cell.PathItems[1]) || isBarrel(cell.PathItems[2]);
}

} // namespace

BigMushroomPetItem::BigMushroomPetItem(PetItemConfig config, GridColor color)
    : MushroomBase(PetItemType::BigMushroom, config, color, maxHealth)
{
}

bool BigMushroomPetItem::WillDieFromMissileHit(int damage) const
{
    return static_cast<const BigMushroomPetItem&>(Root()).Health <= damage;
}

Engine::Task<> BigMushroomPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    // Without this each part would send an Activation, and one turn would count more than once.
    if (IsChild())
        co_return;
    co_await context.WaitFor(turnDelay);
    if (IsQuietTurn())
        context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> BigMushroomPetItem::MultiInteractAsync(PetOperation operation, IPetItemContext& context)
{
    return ReactAsync(operation, context);
}

// The parent shows last that it is down.
void BigMushroomPetItem::SetActive(bool isUp)
{
    MushroomBase::SetActive(isUp);
    for (MultiZandorItem* child : Children)
    {
        // The cast relies on every child being a BigMushroomPetItem too.
        auto& part = static_cast<BigMushroomPetItem&>(*child);
        part.SetActive(isUp);
        part.Hidden = !isUp;
    }
}

// The pet on the right half outweighs a barrel there.
bool BigMushroomPetItem::TryPopUp(IPetItemContext& context)
{
    const GridCoordinate left = GetCoordinate();
    const GridCoordinate right = left.Right();
    const PetCell& leftCell = *context.GetPetGrid().Get(left);
    const PetCell& rightCell = *context.GetPetGrid().Get(right);
    // A barrel on the left blocks even when a pet stands there. One on the right blocks only while
    // no pet is on that half.
    if ((!rightCell.Pet && HasBarrelOnTop(rightCell)) || HasBarrelOnTop(leftCell))
        return false;
    PopUp();
    OnShow.Raise();
    // At most one pet is caught, the right half first.
    if (rightCell.Pet)
        Catch(*rightCell.Pet, right, context);
    else if (leftCell.Pet)
        Catch(*leftCell.Pet, left, context);
    return true;
}

} // namespace Vorsk::Switcher
