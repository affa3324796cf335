/*
 * Passes tile rebuilds on to the view and counts hits until the overlay comes off.
 */
#include "switcher/items/CloudGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

CloudGridItem::CloudGridItem(GridItemConfig config)
    : GridItem(GridItemType::Cloud, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Health1, 1}}, "Invalid Cloud config."))
{
}

Engine::Task<> CloudGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::RebuildTile)
        OnRebuildTile.Raise();
    // A cloud with no Health left ignores hits, so its overlay is removed once.
    if (!IsHit(operation.Op) || Health < 1)
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        RemoveOverlay(operation.TargetCoordinate, context);
}

} // namespace Vorsk::Switcher
