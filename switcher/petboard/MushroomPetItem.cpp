/*
 * Gives the one-cell mushroom its turn and its way of rising. The start of the turn records
 * whether it was hidden, and the later part activates it only if that has not changed. The shared
 * reaction then calls TryPopUp once enough quiet turns have passed.
 */
#include "switcher/petboard/MushroomPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int maxHealth = 15;
constexpr float turnDelay = 1;
constexpr int slotOnTop = 1;

} // namespace

MushroomPetItem::MushroomPetItem(PetItemConfig config, GridColor color)
    : MushroomBase(PetItemType::Mushroom, config, color, maxHealth)
{
}

void MushroomPetItem::PrePlayerInputInvocation()
{
    _wasHidden = Hidden;
    SetState(PetItemState::MarkedForActivation);
}

Engine::Task<> MushroomPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    co_await context.WaitFor(turnDelay);
    if (IsQuietTurn())
    {
        co_await InteractAsync({.Op = PetItemOp::Activation}, context);
    }
    // Also reached when the turn was not quiet; just the activation is skipped.
    FinishTurn(context);
}

Engine::Task<bool> MushroomPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    return ReactAsync(operation, context);
}

bool MushroomPetItem::TryPopUp(IPetItemContext& context)
{
    const GridCoordinate place = GetCoordinate();
    const PetCell& cell = *context.GetPetGrid().Get(place);
    ZandorItem* caught = cell.Pet;
    // The pet takes precedence, and the item on top is considered only without one.
    if (!caught)
        caught = cell.PathItems[slotOnTop];
    // Must come before Catch, because PopUp clears the trapped item that Catch records.
    PopUp();
    if (caught)
        Catch(*caught, place, context);
    else
        OnShow.Raise();
    return false;
}

} // namespace Vorsk::Switcher
