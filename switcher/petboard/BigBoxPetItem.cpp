/*
 * Takes damage for a crate of several parts and removes them together. The health that counts is
 * the root's, so a part that is asked about a missile looks there.
 */
#include "switcher/petboard/BigBoxPetItem.h"

#include "switcher/petboard/IPetItemContext.h"

namespace Vorsk::Switcher
{

BigBoxPetItem::BigBoxPetItem(PetItemConfig config, GridColor color)
    : MultiZandorItem(PetItemType::BigWoodenBox, config, color)
{
}

bool BigBoxPetItem::WillDieFromMissileHit(int damage) const
{
    return static_cast<const BigBoxPetItem&>(Root()).Health <= damage;
}

Engine::Task<bool> BigBoxPetItem::MultiInteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op != PetItemOp::Damage)
        co_return false;

    const int damage = std::get<int>(operation.Data);
    Health -= damage;
    OnHit.Raise(damage);
    if (Health < 1)
    {
        SetState(PetItemState::Removed);
        // The children carry their own state, so each must be marked as well as the parent.
        for (MultiZandorItem* child : Children)
            child->SetState(PetItemState::Removed);
        OnKill.Raise();
        context.RemoveItemFromGrid(*this);
    }
    co_return true;
}

} // namespace Vorsk::Switcher
