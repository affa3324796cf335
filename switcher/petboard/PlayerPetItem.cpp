/*
 * Receives what items do to the pet and turns it into triggers for the manager, which owns the
 * pet's state. InteractAsync sorts the operations: being caught and being chased trigger at once,
 * while a release and a relocation run as coroutines that may wait. What the pet tells about its
 * state and its height is read from the manager, so it changes with the manager's transitions.
 */
#include "switcher/petboard/PlayerPetItem.h"

#include "engine/base/FrameClock.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetManager.h"

#include <optional>

namespace Vorsk::Switcher
{

namespace
{

// A mushroom hears it once in a cell, from the part that does not stand for the whole.
bool IsMushroomUnderPet(const ZandorItem& item)
{
    return item.Type == PetItemType::Mushroom ||
           (item.Type == PetItemType::BigMushroom && static_cast<const MultiZandorItem&>(item).IsChild());
}

// Contact with these makes the pet flee, where other items can only let it go.
bool ChasesPet(PetItemType type)
{
    return type == PetItemType::ClawObstacle || type == PetItemType::Lamp ||
           type == PetItemType::RetractableObstacle;
}

// Gives nothing when the operation carries another kind of data. A Stuck operation then still
// triggers, but the state is entered without a cause and records no hold.
std::optional<StuckTrigger> GetStuckTrigger(const PetOperation& operation)
{
    const auto* trigger = std::get_if<StuckTrigger>(&operation.Data);
    return trigger ? std::optional(*trigger) : std::nullopt;
}

} // namespace

PlayerPetItem::PlayerPetItem(PlayerPetManager& manager, ZandorModeType mode, GridCoordinate start)
    : ZandorItem(PetItemType::Pet, PetItemConfig::Default, GridColor::None)
    , ModeType(mode)
    , StartPosition(start)
    , _manager(manager)
{
    PlaceAt(start);
}

PetStateType PlayerPetItem::GetCurrentState() const
{
    return _manager.ActiveState();
}

bool PlayerPetItem::ShouldUpdatePetView() const
{
    return _manager.ShouldUpdatePetView();
}

int PlayerPetItem::PetElevationLevel() const
{
    const StuckTrigger* trigger = _manager.GetStuckTrigger();
    // Only a mushroom that holds the pet lifts it. A hold without an item gives 0, as its size
    // cannot be told.
    if (!trigger || trigger->Type != StuckTriggerType::MushroomStuck || !trigger->Item)
        return 0;
    return trigger->Item->Type == PetItemType::BigMushroom ? 2 : 1;
}

Engine::Task<bool> PlayerPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    const PetItemType source =
        operation.InteractingItem ? operation.InteractingItem->Type : PetItemType::None;
    switch (operation.Op)
    {
    case PetItemOp::Stuck:
        _manager.TriggerPet(PetStateTrigger::Stuck, GetStuckTrigger(operation));
        OnStuck.Raise(operation.InteractingCoordinate);
        co_return true;
    // Only a ClawPet moves the pet. The answer is false even when it did, so a caller cannot tell
    // the two cases apart by it.
    case PetItemOp::RelocatePet:
        if (source == PetItemType::ClawPet)
        {
            co_await RelocateAsync(operation, context);
        }
        co_return false;
    case PetItemOp::Interact:
        // The chase is tested first: an operation from such an item makes the pet flee even if it
        // also carries a StuckTrigger, and no hold is released.
        if (ChasesPet(source))
        {
            _manager.TriggerPet(PetStateTrigger::Flee);
            co_return true;
        }
        if (const auto release = GetStuckTrigger(operation))
        {
            co_await ReleaseAsync(*release, context);
        }
        co_return false;
    case PetItemOp::PetInteract:
        co_return (operation.InteractingItem && _manager.CanBeInteractedWith(*operation.InteractingItem));
    default:
        co_return false;
    }
}

Engine::Task<> PlayerPetItem::ReleaseAsync(StuckTrigger release, IPetItemContext& context)
{
    // The item may let go before the pet has come to a halt in it.
    if (GetCurrentState() != PetStateType::Stuck)
    {
        // The hold is recorded on entry to the stuck state. A release passed on earlier would find
        // no hold to remove, and the pet would then be caught by an item that has already let go.
        // The condition captures this, so the pet must outlive the wait.
        co_await context.GetFrameClock().WaitUntilAsync([this] { return !_manager.IsTransitioning(); });
    }
    _manager.OnInteraction(release);
    if (release.Type == StuckTriggerType::MushroomStuck || release.Type == StuckTriggerType::Smoked ||
        release.Type == StuckTriggerType::Frozen)
        ResetSortOrder.Raise();
}

Engine::Task<> PlayerPetItem::RelocateAsync(PetOperation operation, IPetItemContext& context)
{
    // This is a copy, so the loop keeps its own list if the cell changes while a mushroom's answer
    // is awaited.
    const auto items = context.GetPetGrid().Get(GetCoordinate())->PathItems;
    for (ZandorItem* item : items)
    {
        if (!item || !IsMushroomUnderPet(*item))
            continue;
        co_await item->InteractAsync(
            {.Op = PetItemOp::Interact, .InteractingItem = operation.InteractingItem, .Data = operation.Data},
            context);
    }
    // The height has to be read before the trigger: entering the stuck state with a ClawGrip
    // clears the older holds, and the height comes from a mushroom's hold. A pet still held by a
    // big mushroom keeps 2 here.
    CachedElevationLevel = PetElevationLevel();
    _manager.TriggerPet(PetStateTrigger::Stuck, GetStuckTrigger(operation));
    OnStuck.Raise(operation.InteractingCoordinate);
    co_await context.WaitForTicks(1);
    // The grid entry and the pet's own place have to change together, with no wait between them.
    // Otherwise code that looks up the pet's coordinate would find a cell where the pet is not
    // registered.
    context.RemoveAndMoveToPositionInGrid(StartPosition, *this);
    PlaceAt(StartPosition);
}

} // namespace Vorsk::Switcher
