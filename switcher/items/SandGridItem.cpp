/*
 * Each damage operation takes one health from the sand tile, and the one that takes the last also
 * asks the context to remove the cell's base item.
 */
#include "switcher/items/SandGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

SandGridItem::SandGridItem(GridItemConfig config)
    : GridItem(GridItemType::Sand, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 1}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          Refusal("Invalid grass config ", config) + "."))
{
}

Engine::Task<> SandGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // At no health the removal is already requested and must not be repeated.
    if (operation.Op != GridItemOp::Damage || Health < 1)
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        co_await context.RemoveBaseItemAsync(operation.TargetCoordinate);
}

} // namespace Vorsk::Switcher
