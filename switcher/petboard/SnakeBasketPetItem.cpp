/*
 * Keeps a neighbouring pet hypnotised until the basket is destroyed or gets stuck itself. A catch
 * begins with the pet's own PetInteract or with OnShuffleDown, and both go through TrapPet, which
 * wakes the snake and remembers the pet. ReleasePet shares that pointer and uses it to end the
 * hold.
 */
#include "switcher/petboard/SnakeBasketPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int health = 20;
constexpr int activatedHealth = 30;

} // namespace

SnakeBasketPetItem::SnakeBasketPetItem(PetItemConfig config, GridColor color)
    : BreakablePetItem(PetItemType::SnakeBasket, config, color, health)
{
}

Engine::Task<bool> SnakeBasketPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    switch (operation.Op)
    {
    case PetItemOp::PetInteract:
        co_return co_await TrapPet(*operation.InteractingItem, operation.InteractingCoordinate,
                                   operation.TargetCoordinate, context);
    case PetItemOp::Interact:
        OnShuffleDown(context);
        co_return false;
    case PetItemOp::Stuck:
        ReleasePet(context);
        OnHide.Raise();
        co_return false;
    case PetItemOp::Damage:
        break;
    default:
        co_return false;
    }
    // Before the first catch Active is false, so projectiles of another colour count too. Later
    // they skip TakeHit, yet the answer stays true.
    if (!(Active && IsOtherColor(operation, *this)) && TakeHit(operation, context))
        ReleasePet(context);
    co_return true;
}

void SnakeBasketPetItem::OnShuffleDown(IPetItemContext& context)
{
    const GridCoordinate cell = GetCoordinate();
    for (const GridCoordinate beside : {cell.Left(), cell.Right()})
        if (const PetCell* found = context.GetPetGrid().Get(beside); found && found->Pet)
        {
            context.Start(TrapPet(*found->Pet, cell, beside, context));
            return;
        }
}

Engine::Task<bool> SnakeBasketPetItem::TrapPet(ZandorItem& pet, GridCoordinate from, GridCoordinate petCell,
                                               IPetItemContext& context)
{
    if (!std::exchange(Active, true))
    {
        // Only the first catch comes here. It overwrites what was left of the first 20, so a
        // basket worn down to 5 rises to 30.
        MaxHealth = Health = activatedHealth;
        OnActivate.Raise();
    }
    _trappedItem = &pet;
    return Hold(pet, StuckTriggerType::Hypnotized, from, petCell, context);
}

void SnakeBasketPetItem::ReleasePet(IPetItemContext& context)
{
    // Emptied before LetGo, so a basket that gets stuck and is destroyed later does not release
    // the same catch twice.
    if (ZandorItem* pet = std::exchange(_trappedItem, nullptr))
        LetGo(*pet, StuckTriggerType::Hypnotized, context);
}

} // namespace Vorsk::Switcher
