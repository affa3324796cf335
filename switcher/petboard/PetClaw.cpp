#include "switcher/petboard/PetClaw.h"

#include "switcher/petboard/IPetItemContext.h"

namespace Vorsk::Switcher
{

bool PetClaw::TakeHit(const PetOperation& hit, IPetItemContext& context)
{
    if (IsOtherColor(hit, *this))
        return false;
    const int damage = std::get<int>(hit.Data);
    Health -= damage;
    OnHit.Raise(damage);
    if (Health > 0)
        return false;
    OnKill.Raise();
    LeaveBoard(context);
    LeaveSpawner(context);
    return true;
}

void PetClaw::LeaveSpawner(IPetItemContext& context)
{
    context.Send(*_spawner, {.Op = PetItemOp::Interact, .InteractingItem = this});
}

} // namespace Vorsk::Switcher
