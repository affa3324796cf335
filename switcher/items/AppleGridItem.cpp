/*
 * Implements an item with one or two health points, which loses one with each hit and is removed
 * through the context when none is left.
 */
#include "switcher/items/AppleGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

AppleGridItem::AppleGridItem(GridItemConfig config)
    : GridItem(GridItemType::Apple, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 1}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          "Invalid apple config."))
{
}

Engine::Task<> AppleGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (!IsHit(operation.Op))
        co_return;
    --Health;
    // Health is lowered first, so listeners read the new value.
    OnHit.Raise();
    if (Health < 1)
        co_await context.RemoveItemAsync(*this);
}

} // namespace Vorsk::Switcher
