/*
 * Handles activation in two steps. An unmarked power-up passes an activation or damage to the
 * context; on a marked one, an activation clears the mark and goes on to the base class, as other
 * operations do.
 */
#include "switcher/items/PowerUpGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/items/IInteractionContext.h"

namespace Vorsk::Switcher
{

Engine::Task<> PowerUpGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    const bool isActivation = operation.Op == GridItemOp::Activation;
    if (!IsStateSet(GridItemState::MarkedForActivation))
    {
        if (isActivation || operation.Op == GridItemOp::Damage)
            return context.ActivateItemAsync(operation.TargetCoordinate);
    }
    else if (isActivation) // its turn has come
        context.GetCellGrid().ClearStateOnItem(*this, GridItemState::MarkedForActivation);
    return GridItem::InteractAsync(operation, context);
}

} // namespace Vorsk::Switcher
