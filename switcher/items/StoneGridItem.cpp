/*
 * Answers two operations: a throw from the pet board starts the flight that puts the stone onto a
 * piece, and damage takes one health and removes the stone at none.
 */
#include "switcher/items/StoneGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

StoneGridItem::StoneGridItem(GridItemConfig config)
    : GridItem(GridItemType::Stone, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 1}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          Refusal("Bad item configuration for stone: ", config)))
{
}

Engine::Task<> StoneGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
        LandFromPetBoard(context, *this, operation, OnSpawn,
                         [this]
                         {
                             // Runs when the flight ends without a cell. The flight outlasts this
                             // call, so the stone must live until then.
                             Health = 0;
                             OnAbsoluteKill.Raise();
                         });
    else if (operation.Op == GridItemOp::Damage)
    {
        --Health;
        OnHit.Raise();
        if (Health < 1)
            co_await context.RemoveItemAsync(*this);
    }
}

} // namespace Vorsk::Switcher
