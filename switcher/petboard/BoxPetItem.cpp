/*
 * Sets a crate's health from its config, 20, 3 or 1, and passes on the hits that suit its colour.
 */
#include "switcher/petboard/BoxPetItem.h"

namespace Vorsk::Switcher
{

BoxPetItem::BoxPetItem(PetItemConfig config, GridColor color)
    : BreakablePetItem(PetItemType::WoodenBox, config, color, HealthOf(config))
{
}

int BoxPetItem::HealthOf(PetItemConfig config)
{
    switch (config)
    {
    case PetItemConfig::Default:
        return 20;
    case PetItemConfig::Value0:
        return 3;
    default:
        return 1;
    }
}

Engine::Task<bool> BoxPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    // A hit of another colour does no damage, but is still answered with true like one that
    // counts.
    if (!IsOtherColor(operation, *this))
        TakeHit(operation, context);
    co_return true;
}

} // namespace Vorsk::Switcher
