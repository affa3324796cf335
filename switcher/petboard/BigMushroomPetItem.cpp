#include "switcher/petboard/BigMushroomPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxTurnsIdle = 3;
constexpr int fallTicks = 20;
constexpr float turnDelay = 1;

bool HasBarrelOnTop(const PetCell& cell)
{
    return std::ranges::any_of(std::array{cell.PathItems[1], cell.PathItems[2]}, [](const ZandorItem* item)
                               { return item && item->Type == PetItemType::SmokeBarrel; });
}

} // namespace

BigMushroomPetItem::BigMushroomPetItem(PetItemConfig config, GridColor color)
    : MultiZandorItem(PetItemType::BigMushroom, config, color)
{
    if (config != PetItemConfig::DownState)
        return;
    Health = 0;
    Hidden = true;
    _active = false;
}

bool BigMushroomPetItem::WillDieFromMissileHit(int damage) const
{
    return static_cast<const BigMushroomPetItem&>(Root()).Health <= damage;
}

Engine::Task<> BigMushroomPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    if (IsChild())
        co_return;
    co_await context.WaitFor(turnDelay);
    // The turn in which it went down was not a quiet one.
    if (Hidden == _wasHidden)
        context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> BigMushroomPetItem::MultiInteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (!_active)
    {
        if (operation.Op != PetItemOp::Activation)
            co_return false;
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
        auto fall = GoDownAsync(context);
        co_await std::move(fall);
    }
    co_return true;
}

Engine::Task<> BigMushroomPetItem::GoDownAsync(IPetItemContext& context)
{
    SetUp(false);
    OnHide.Raise(_trappedItem);
    co_await context.WaitForTicks(fallTicks);
    Hidden = true;
    if (_trappedItem)
        LetGo(*_trappedItem, StuckTriggerType::MushroomStuck, context);
}

// The pet on the right half outweighs a barrel there.
bool BigMushroomPetItem::TryPopUp(IPetItemContext& context)
{
    const GridCoordinate left = GetCoordinate();
    const GridCoordinate right = left.Right();
    const PetCell& leftCell = *context.GetPetGrid().Get(left);
    const PetCell& rightCell = *context.GetPetGrid().Get(right);
    if ((!rightCell.Pet && HasBarrelOnTop(rightCell)) || HasBarrelOnTop(leftCell))
        return false;

    SetUp(true);
    Hidden = false;
    _turnsIdle = 0;
    Health = MaxHealth;
    OnShow.Raise();
    _trappedItem = rightCell.Pet ? rightCell.Pet : leftCell.Pet;
    if (_trappedItem)
    {
        const GridCoordinate place = rightCell.Pet ? right : left;
        context.Start(Hold(*_trappedItem, StuckTriggerType::MushroomStuck, place, place, context));
        OnTrap.Raise(*_trappedItem);
    }
    return true;
}

// The parent shows last that it is down.
void BigMushroomPetItem::SetUp(bool isUp)
{
    _active = isUp;
    for (MultiZandorItem* child : Children)
    {
        auto& part = static_cast<BigMushroomPetItem&>(*child);
        part._active = isUp;
        part.Hidden = !isUp;
    }
}

} // namespace Vorsk::Switcher
