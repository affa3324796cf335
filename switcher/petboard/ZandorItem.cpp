/*
 * Gives items on the pet board their default behaviour, which is to ignore what they are told, so
 * that a subclass overrides just what it reacts to. The helpers hold the shared steps of catching,
 * releasing, finishing a turn and leaving the board. They send operations to the other item, or
 * change State and then tell the context.
 */
#include "switcher/petboard/ZandorItem.h"

#include "switcher/petboard/IPetItemContext.h"

#include <utility>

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

void ZandorItem::LeaveBoard(IPetItemContext& context)
{
    // Marked first, so that whatever the removal sets off already finds the item Removed.
    SetState(PetItemState::Removed);
    context.RemoveItemFromGrid(*this);
}

Engine::Task<> ZandorItem::ActivateAsync(IPetItemContext& context)
{
    // The mark is cleared after the whole reaction, however many ticks that takes, so the turn
    // stays open until then.
    co_await InteractAsync({.Op = PetItemOp::Activation}, context);
    FinishTurn(context);
}

void ZandorItem::FinishTurn(IPetItemContext& context)
{
    ClearState(PetItemState::MarkedForActivation);
    context.MarkedForActivationChange();
}

Engine::Task<bool> ZandorItem::Hold(ZandorItem& caught, StuckTriggerType how, GridCoordinate from,
                                    GridCoordinate at, IPetItemContext& context)
{
    return caught.InteractAsync({PetItemOp::Stuck, from, this, at, StuckTrigger{how, this}}, context);
}

void ZandorItem::LetGo(ZandorItem& caught, StuckTriggerType how, IPetItemContext& context)
{
    // Names the same kind of hold and the same holder as Hold did, so the caught item can tell
    // which hold ends.
    context.Send(caught,
                 {.Op = PetItemOp::Interact, .InteractingItem = this, .Data = StuckTrigger{how, this}});
}

bool IsOtherColor(const PetOperation& hit, const ZandorItem& target)
{
    // A red projectile gives true on a blue item and false on one without colour; a missile gives
    // false on both.
    return hit.InteractingItem && hit.InteractingItem->Type == PetItemType::Projectile &&
           target.Color != GridColor::None && target.Color != hit.InteractingItem->Color;
}

} // namespace Vorsk::Switcher
