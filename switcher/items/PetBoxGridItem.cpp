/*
 * Counts power hits on the box and removes the whole block at zero, starting from 5 in both listed
 * configurations.
 */
#include "switcher/items/PetBoxGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

PetBoxGridItem::PetBoxGridItem(GridItemConfig config)
    : MultiGridItem(GridItemType::PetBox, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, 5}, {GridItemConfig::Health8, 5}},
                        Refusal("Invalid pet box config: ", config)))
{
    OneInteractionPerIndex = true;
}

bool PetBoxGridItem::WillDieFromMissileHit(int hits) const
{
    // The head's health answers for each cell: with 2 left, two hits are enough and one isn't.
    return GetHead(*this).Health <= hits;
}

Engine::Task<> PetBoxGridItem::MultiInteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (!IsPowerHit(operation))
        co_return;
    --Health;
    OnHit.Raise();
    if (Health < 1)
        RemoveBlock(*this, context);
}

} // namespace Vorsk::Switcher
