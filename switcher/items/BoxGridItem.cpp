/*
 * Takes one off Health per accepted hit, whatever its source, and has the box removed when none is
 * left. Direct damage counts regardless of colour; only damage from a neighbouring cell goes
 * through ColorMatch.
 */
#include "switcher/items/BoxGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

BoxGridItem::BoxGridItem(GridColor color, GridItemConfig config)
    : GridItem(GridItemType::Box, config, color)
    , Health(PickHealth(config,
                        {{GridItemConfig::Default, 1},
                         {GridItemConfig::Health1, 1},
                         {GridItemConfig::Health2, 2},
                         {GridItemConfig::Health3, 3}},
                        "Invalid box config."))
{
}

Engine::Task<> BoxGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // A hit without a source item counts as colourless: it wears down a plain box beside it but
    // not a coloured one.
    const GridItem* source = operation.InteractingItem;
    const bool isHit =
        operation.Op == GridItemOp::Damage ||
        (operation.Op == GridItemOp::AdjacentDamage && ColorMatch(source ? source->Color : GridColor::None));
    if (!isHit)
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
    {
        // The crate stands in the way while it falls apart.
        constexpr RemovalOptions whenBroken{.KeepView = true, .Ticks = 20};
        co_await context.RemoveItemAsync(operation.TargetCoordinate, whenBroken);
    }
}

} // namespace Vorsk::Switcher
