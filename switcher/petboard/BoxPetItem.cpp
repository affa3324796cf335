#include "switcher/petboard/BoxPetItem.h"

#include "switcher/petboard/IPetItemContext.h"

namespace Vorsk::Switcher
{

BoxPetItem::BoxPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::WoodenBox, config, color)
    , MaxHealth(HealthOf(config))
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
    if (IsOtherColor(operation, *this))
        co_return true;

    const int damage = std::get<int>(operation.Data);
    Health -= damage;
    OnHit.Raise(damage);
    if (Health < 1)
    {
        OnKill.Raise();
        LeaveBoard(context);
    }
    co_return true;
}

} // namespace Vorsk::Switcher
