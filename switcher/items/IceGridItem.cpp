/*
 * Takes hits as the ice over an item: a hit costs one point, full overlay damage costs them all,
 * and at zero the overlay leaves its cell.
 */
#include "switcher/items/IceGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

IceGridItem::IceGridItem(GridItemConfig config)
    : GridItem(GridItemType::Ice, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 1}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          Refusal("Invalid ice config: ", config)))
{
}

Engine::Task<> IceGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // Ice does not outlast the obstacle that it covers.
    if (operation.Op == GridItemOp::FullOverlayDamage)
        Health = 0;
    else if (IsHit(operation.Op))
        --Health;
    else
        co_return;
    // Raised after the health has changed, so listeners read what is left: 1 after the first hit
    // on Health2.
    OnHit.Raise();
    if (Health < 1)
        RemoveOverlay(operation.TargetCoordinate, context);
}

} // namespace Vorsk::Switcher
