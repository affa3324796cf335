/*
 * Switches a lamp between lit and dark. Damage counts hits within a turn and lights the lamp at
 * the third; Activation, which follows the player's input, clears that count and darkens a lamp
 * that has been lit long enough. A dark lamp frightens the pet once, either when the pet comes to
 * it or when the light goes out above it.
 */
#include "switcher/petboard/LampPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxTurnsActive = 2;
constexpr int lightingTicks = 15;
constexpr int darkeningTicks = 5;
constexpr float turnDelay = 1;

} // namespace

LampPetItem::LampPetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::Lamp, config, color)
    , _active(config == PetItemConfig::Default || config == PetItemConfig::Value1)
    , _permanentlyActive(config == PetItemConfig::Value1)
{
}

int LampPetItem::MissingHits() const
{
    return std::max(HitsToLight - _damageCounter, 0);
}

Engine::Task<> LampPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    co_await context.WaitFor(turnDelay);
    co_await ActivateAsync(context);
}

Engine::Task<bool> LampPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    switch (operation.Op)
    {
    case PetItemOp::PetInteract:
        // A pet that is still there has nowhere to flee.
        if (_active || _hasFrightened)
            co_return false;
        Frighten(*operation.InteractingItem, operation.TargetCoordinate, context);
        co_return true;
    case PetItemOp::Damage:
        co_await TakeHitAsync(context);
        co_return false;
    case PetItemOp::Activation:
        co_await TakeTurnAsync(context);
        co_return false;
    default:
        co_return false;
    }
}

void LampPetItem::Frighten(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context)
{
    // Set before the pet reacts, so that another PetInteract in the same darkness is refused
    // instead of frightening it twice.
    _hasFrightened = true;
    context.Send(pet, {PetItemOp::Interact, cell, this, cell, {}});
}

Engine::Task<> LampPetItem::TakeHitAsync(IPetItemContext& context)
{
    if (++_damageCounter < HitsToLight || _wasActivated)
        co_return;
    // Three hits on a lit lamp don't light it again but restart its count of lit turns.
    if (_active)
    {
        _turnsActive = 0;
        co_return;
    }
    // Set before the wait, so that further hits during the lighting ticks don't start it again.
    // _active follows only after the wait; until then the lamp still blocks the way.
    _wasActivated = true;
    OnActive.Raise();
    co_await context.WaitForTicks(lightingTicks);
    _active = true;
    _hasFrightened = false;
}

Engine::Task<> LampPetItem::TakeTurnAsync(IPetItemContext& context)
{
    _damageCounter = 0;
    // The order matters: the turn in which the lamp was lit uses up _wasActivated and never
    // reaches the increment. The next turn counts 1 and stays lit, the one after counts 2 and goes
    // dark.
    if (!_active || _permanentlyActive || std::exchange(_wasActivated, false) ||
        ++_turnsActive < maxTurnsActive)
        co_return;
    OnInactive.Raise();
    _turnsActive = 0;
    _active = false;
    const GridCoordinate cell = GetCoordinate();
    if (ZandorItem* pet = context.GetPetGrid().Get(cell)->Pet)
    {
        co_await context.WaitForTicks(darkeningTicks);
        Frighten(*pet, cell, context);
    }
}

} // namespace Vorsk::Switcher
