/*
 * Reacts to ReachedFloor alone: it sets the flag, raises the fly-away event, and only then awaits
 * its removal with KeepView, so listeners hear of the flight first.
 */
#include "switcher/items/CuckooGridItem.h"

#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

CuckooGridItem::CuckooGridItem(GridItemConfig config)
    : GridItem(GridItemType::Cuckoo, config, GridColor::None)
{
}

Engine::Task<> CuckooGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op != GridItemOp::ReachedFloor)
        co_return;
    ReachedFloor = true;
    OnFlyAway.Raise();
    co_await context.RemoveItemAsync(*this, KeepView);
}

} // namespace Vorsk::Switcher
