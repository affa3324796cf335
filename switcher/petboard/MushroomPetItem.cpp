#include "switcher/petboard/MushroomPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxTurnsIdle = 3;
constexpr int fallTicks = 20;
constexpr float turnDelay = 1;
constexpr int slotOnTop = 1;

} // namespace

MushroomPetItem::MushroomPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::Mushroom, config, color)
{
    if (config != PetItemConfig::DownState)
        return;
    Health = 0;
    Hidden = true;
    _active = false;
}

void MushroomPetItem::PrePlayerInputInvocation()
{
    _wasHidden = Hidden;
    SetState(PetItemState::MarkedForActivation);
}

Engine::Task<> MushroomPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    co_await context.WaitFor(turnDelay);
    // The turn in which it went down was not a quiet one.
    if (Hidden == _wasHidden)
    {
        auto turn = ActivateAsync(context);
        co_await std::move(turn);
        co_return;
    }
    ClearState(PetItemState::MarkedForActivation);
    context.MarkedForActivationChange();
}

Engine::Task<bool> MushroomPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (!_active)
    {
        if (operation.Op == PetItemOp::Activation)
            CountQuietTurn(context);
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
        auto fall = GoDownAsync(context);
        co_await std::move(fall);
    }
    co_return true;
}

Engine::Task<> MushroomPetItem::GoDownAsync(IPetItemContext& context)
{
    _active = false;
    OnHide.Raise(_trappedItem);
    co_await context.WaitForTicks(fallTicks);
    Hidden = true;
    ZandorItem* held = _trappedItem;
    if (!held)
        held = context.GetPetGrid().Get(GetCoordinate())->PathItems[slotOnTop];
    if (held)
        LetGo(*held, StuckTriggerType::MushroomStuck, context);
}

void MushroomPetItem::CountQuietTurn(IPetItemContext& context)
{
    if (++_turnsIdle >= maxTurnsIdle)
        PopUp(context);
    else if (_turnsIdle == maxTurnsIdle - 1)
        NextTurnPop.Raise();
}

void MushroomPetItem::PopUp(IPetItemContext& context)
{
    _turnsIdle = 0;
    Hidden = false;
    _active = true;
    Health = MaxHealth;
    const GridCoordinate place = GetCoordinate();
    const PetCell& cell = *context.GetPetGrid().Get(place);
    _trappedItem = cell.Pet;
    if (!_trappedItem)
        _trappedItem = cell.PathItems[slotOnTop];
    if (!_trappedItem)
    {
        OnShow.Raise();
        return;
    }
    context.Start(Hold(*_trappedItem, StuckTriggerType::MushroomStuck, place, place, context));
    OnTrap.Raise(*_trappedItem);
}

} // namespace Vorsk::Switcher
