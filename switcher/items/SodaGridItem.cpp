/*
 * Takes one health from the crate with each operation that counts as a hit, and removes the whole
 * block when none is left.
 */
#include "switcher/items/SodaGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

SodaGridItem::SodaGridItem(GridItemConfig config)
    : MultiGridItem(GridItemType::Soda, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, 8}, {GridItemConfig::Health8, 8}},
                        "Invalid Soda config {config}."))
{
}

bool SodaGridItem::WillDieFromMissileHit(int hits) const
{
    // Any part of the block may be asked, but the health that counts is the head's.
    return GetHead(*this).Health <= hits;
}

Engine::Task<> SodaGridItem::MultiInteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (!IsHit(operation.Op))
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        RemoveBlock(*this, context);
}

} // namespace Vorsk::Switcher
