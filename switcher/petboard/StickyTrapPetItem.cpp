#include "switcher/petboard/StickyTrapPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/WearDown.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int activatedHealth = 15; // with the pet on it

} // namespace

StickyTrapPetItem::StickyTrapPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::StickyTrap, config, color)
{
}

Engine::Task<bool> StickyTrapPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::PetInteract)
    {
        Health = activatedHealth;
        // The pet is held by what lies under it, so nobody has to let go.
        co_return co_await operation.InteractingItem->InteractAsync(
            {PetItemOp::Stuck, operation.InteractingCoordinate, this, operation.TargetCoordinate, {}},
            context);
    }
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    if (WearDown(*this, operation))
        LeaveBoard(context);
    co_return true;
}

} // namespace Vorsk::Switcher
