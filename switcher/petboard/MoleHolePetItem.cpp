/*
 * Lets a hole take hits, hold a visitor and release its mole. Damage wears down Health until the
 * hole leaves the board and frees its captive, while a visiting mole restores it instead.
 * TrappedItem links the two paths: a visit sets it and the destruction empties it.
 */
#include "switcher/petboard/MoleHolePetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"

#include <utility>

namespace Vorsk::Switcher
{

MoleHolePetItem::MoleHolePetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::MoleHole, config, color)
    , _hiddenMole(config == PetItemConfig::ItemHidden || config == PetItemConfig::StoneMole ||
                  config == PetItemConfig::SwitcherMole)
{
}

Engine::Task<bool> MoleHolePetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Damage && !Hidden)
    {
        TakeHit(std::get<int>(operation.Data), context);
        co_return true;
    }
    ZandorItem* visitor = operation.InteractingItem;
    if ((operation.Op != PetItemOp::Interact && operation.Op != PetItemOp::PetInteract) || !visitor ||
        Health < 1)
        co_return false;
    if (visitor->Type == PetItemType::Mole)
    {
        Health = MaxHealth;
        co_return false;
    }
    OnTrap.Raise();
    TrappedItem = visitor;
    context.Start(Hold(*visitor, StuckTriggerType::MoleStuck, operation.InteractingCoordinate,
                       operation.TargetCoordinate, context));
    co_return true;
}

void MoleHolePetItem::TakeHit(int damage, IPetItemContext& context)
{
    // With 15 health, two hits of 10 leave 5 and then -5; anything below 1 destroys the hole.
    Health -= damage;
    OnHit.Raise(damage);
    if (Health > 0)
        return;
    // Set before the events and the release, so whatever they trigger already finds a hole that
    // cannot be hit.
    Hidden = true;
    OnHide.Raise();
    if (ZandorItem* trapped = std::exchange(TrappedItem, nullptr))
        LetGo(*trapped, StuckTriggerType::MoleStuck, context);
    LeaveBoard(context);
}

void MoleHolePetItem::ItemsAboveWasRemoved(IPetItemContext& context)
{
    // A destroyed hole stops before the exchange. Otherwise the first call spends the flag, so at
    // most one mole comes out.
    if (Hidden || !std::exchange(_hiddenMole, false))
        return;
    const GridCoordinate cell = GetCoordinate();
    if (!context.GetPetGrid().Get(cell)->PathItems[0])
        context.CreateItemInGrid(cell, context.GetItemFactory().Create(PetItemType::Mole));
}

} // namespace Vorsk::Switcher
