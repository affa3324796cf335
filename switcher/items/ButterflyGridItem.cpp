/*
 * Handles the arrival from the pet board, where the shared throwing code looks for an item to
 * settle on, and the later hits, which lower Health until the overlay comes off.
 */
#include "switcher/items/ButterflyGridItem.h"

#include "switcher/items/ItemReactions.h"
#include "switcher/items/ThrownItems.h"

#include <variant>

namespace Vorsk::Switcher
{

ButterflyGridItem::ButterflyGridItem(GridItemConfig config)
    : GridItem(GridItemType::Butterfly, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, 1}}, "Invalid Butterfly config."))
{
}

Engine::Task<> ButterflyGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
    {
        // Copied into the callback, because the operation is gone once this coroutine has
        // returned.
        const GridCoordinate from = operation.InteractingCoordinate;
        NormalMoveToCellPosition(
            context, FreeSpaceFindingMode::AnyItem, std::get<GridItemSpawnFromPetData>(operation.Data).Tick,
            *this, [this, from](GridCoordinate to, int ticks) { OnSpawn.Raise(from, to, ticks); },
            [this]
            {
                // Without a place to settle the butterfly counts as caught, and at Health 0 the
                // test below ignores further hits.
                Health = 0;
                OnHit.Raise();
            });
        co_return;
    }
    if ((!IsHit(operation.Op) && operation.Op != GridItemOp::FullOverlayDamage) || Health < 1)
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        RemoveOverlay(operation.TargetCoordinate, context);
}

} // namespace Vorsk::Switcher
