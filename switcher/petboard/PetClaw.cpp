/*
 * Handles the end of a claw: a hit of another colour is turned away, the rest goes to the
 * breakable base class, and a claw that a hit destroys reports itself to its spawner.
 */
#include "switcher/petboard/PetClaw.h"

#include "switcher/petboard/IPetItemContext.h"

namespace Vorsk::Switcher
{

namespace
{

constexpr int health = 20;

} // namespace

PetClaw::PetClaw(PetItemType type, PetItemConfig config, GridColor color)
    : BreakablePetItem(type, config, color, health)
{
}

bool PetClaw::TakeHit(const PetOperation& hit, IPetItemContext& context)
{
    if (IsOtherColor(hit, *this) || !BreakablePetItem::TakeHit(hit, context))
        return false;
    LeaveSpawner(context);
    return true;
}

void PetClaw::LeaveSpawner(IPetItemContext& context)
{
    // The spawner pointer starts out null, so it has to be set before this is called.
    context.Send(*_spawner, {.Op = PetItemOp::Interact, .InteractingItem = this});
}

} // namespace Vorsk::Switcher
