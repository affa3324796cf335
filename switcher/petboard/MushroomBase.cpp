/*
 * Carries a mushroom through standing, falling and popping up again. ReactAsync handles damage
 * while it is up and counts activations while it is down. _active changes at once but Hidden only
 * when the fall is over, so neither can stand in for the other. The derived class decides in
 * TryPopUp how to rise, with PopUp and Catch as its tools.
 */
#include "switcher/petboard/MushroomBase.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxTurnsIdle = 3;
constexpr int fallTicks = 20;
constexpr int slotOnTop = 1;

} // namespace

template <class Base>
MushroomBase<Base>::MushroomBase(PetItemType type, PetItemConfig config, GridColor color, int maxHealth)
    : Base(type, config, color)
    , MaxHealth(maxHealth)
    , Health(maxHealth)
{
    if (config != PetItemConfig::DownState)
        return;
    Health = 0;
    Hidden = true;
    // Set directly, because a virtual SetActive called from a constructor would not reach a
    // derived override.
    _active = false;
}

template <class Base>
Engine::Task<bool> MushroomBase<Base>::ReactAsync(PetOperation operation, IPetItemContext& context)
{
    if (!_active)
    {
        if (operation.Op != PetItemOp::Activation)
            co_return false;
        // Two activations take _turnsIdle from 0 to 2, where NextTurnPop is raised; the third
        // tries to rise. If it stays down, the count remains 2 and the next activation tries
        // again.
        if (_turnsIdle >= maxTurnsIdle - 1)
            co_return TryPopUp(context);
        if (++_turnsIdle == maxTurnsIdle - 1)
            NextTurnPop.Raise();
        co_return false;
    }
    if (operation.Op == PetItemOp::Interact && operation.InteractingItem &&
        operation.InteractingItem->Type == PetItemType::ClawPet)
        OnPetRelocated.Raise();
    if (operation.Op != PetItemOp::Damage)
        co_return false;

    const int damage = std::get<int>(operation.Data);
    Health -= damage;
    OnHit.Raise(damage);
    if (Health < 1)
    {
        co_await GoDownAsync(context);
    }
    co_return true;
}

template <class Base>
Engine::Task<> MushroomBase<Base>::GoDownAsync(IPetItemContext& context)
{
    // Comes before the wait, so damage during the fall is refused and cannot start a second one.
    SetActive(false);
    OnHide.Raise(_trappedItem);
    co_await context.WaitForTicks(fallTicks);
    if (_active) // turns in a hurry have brought it up again
        co_return;
    Hidden = true;
    ZandorItem* held = _trappedItem;
    // With no recorded catch, whatever stands directly on the mushroom is let go.
    if (!held)
        held = context.GetPetGrid().Get(this->GetCoordinate())->PathItems[slotOnTop];
    if (held)
        this->LetGo(*held, StuckTriggerType::MushroomStuck, context);
}

template <class Base>
void MushroomBase<Base>::PopUp()
{
    SetActive(true);
    Hidden = false;
    _turnsIdle = 0;
    Health = MaxHealth;
    _trappedItem = nullptr;
}

template <class Base>
void MushroomBase<Base>::Catch(ZandorItem& item, GridCoordinate cell, IPetItemContext& context)
{
    _trappedItem = &item;
    context.Start(this->Hold(item, StuckTriggerType::MushroomStuck, cell, cell, context));
    OnTrap.Raise(item);
}

// The member definitions are in this source file, so another base would need its own instantiation
// here to link.
template class MushroomBase<ZandorItem>;
template class MushroomBase<MultiZandorItem>;

} // namespace Vorsk::Switcher
