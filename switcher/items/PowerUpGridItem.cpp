#include "switcher/items/PowerUpGridItem.h"

#include "switcher/items/IInteractionContext.h"

#include <utility>

namespace Vorsk::Switcher
{

Engine::Task<> PowerUpGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::Activation || operation.Op == GridItemOp::Damage)
        return context.ActivateItemAsync(operation.TargetCoordinate);
    return GridItem::InteractAsync(std::move(operation), context);
}

} // namespace Vorsk::Switcher
