/*
 * Lowers Health on power hits alone and takes the overlay off at once when it reaches zero.
 */
#include "switcher/items/ChainGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

ChainGridItem::ChainGridItem(GridItemConfig config)
    : GridItem(GridItemType::Chain, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 2}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          "Invalid chain config."))
{
}

Engine::Task<> ChainGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // The Health test keeps a chain that is already broken from being removed a second time.
    if (!IsPowerHit(operation) || Health < 1)
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        context.RemoveOverlayItemInstant(operation.TargetCoordinate);
}

} // namespace Vorsk::Switcher
