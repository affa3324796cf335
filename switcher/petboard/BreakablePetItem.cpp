/*
 * Subtracts hits from an item's health and takes it off the board at zero or below.
 */
#include "switcher/petboard/BreakablePetItem.h"

namespace Vorsk::Switcher
{

BreakablePetItem::BreakablePetItem(PetItemType type, PetItemConfig config, GridColor color, int health)
    : ZandorItem(type, config, color)
    , MaxHealth(health)
    , Health(health)
{
}

bool BreakablePetItem::TakeHit(const PetOperation& hit, IPetItemContext& context)
{
    const int damage = std::get<int>(hit.Data);
    Health -= damage;
    OnHit.Raise(damage);
    if (Health > 0)
        return false;
    // Health may be negative here: 3 minus a hit of 5 leaves -2.
    OnKill.Raise();
    LeaveBoard(context);
    return true;
}

} // namespace Vorsk::Switcher
