#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

ZandorItem::ZandorItem(PetItemType type, PetItemConfig config, GridColor color)
    : Type(type)
    , Config(config)
    , Color(color)
{
}

Engine::Task<bool> ZandorItem::InteractAsync(PetOperation, IPetItemContext&)
{
    co_return false;
}

bool ZandorItem::WillDieFromMissileHit(int) const
{
    return false;
}

void ZandorItem::Initialise(IPetItemContext&) {}

Engine::Task<> ZandorItem::PostStartInvoke(IPetItemContext&)
{
    co_return;
}

void ZandorItem::OnShuffleDown(IPetItemContext&) {}

void ZandorItem::ItemsAboveWasRemoved(IPetItemContext&) {}

Engine::Task<> ZandorItem::OnPlayerInputInvocation(IPetItemContext&)
{
    co_return;
}

bool IsOtherColor(const PetOperation& hit, const ZandorItem& target)
{
    return hit.InteractingItem && hit.InteractingItem->Type == PetItemType::Projectile &&
           target.Color != GridColor::None && target.Color != hit.InteractingItem->Color;
}

} // namespace Vorsk::Switcher
