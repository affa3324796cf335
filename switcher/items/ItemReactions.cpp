/*
 * Picks a kind's starting health from its table, and takes overlays and blocks off the board
 * together with the follow-up requests that this calls for.
 */
#include "switcher/items/ItemReactions.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/MultiGridItem.h"

namespace Vorsk::Switcher
{

int PickHealth(GridItemConfig config, std::initializer_list<ConfigHealth> accepted, const std::string& error)
{
    for (const ConfigHealth& entry : accepted)
        if (entry.Config == config)
            return entry.Health;
    throw Engine::ArgumentError(error, "config");
}

std::string Refusal(const std::string& text, GridItemConfig config)
{
    return text + std::string(Engine::EnumName(config));
}

bool IsPowerHit(const ItemOperation& operation)
{
    // A hit without a source item is no power hit; the null test must stand before the call.
    return operation.Op == GridItemOp::Damage && operation.InteractingItem &&
           operation.InteractingItem->IsPowerFullDamage();
}

void RemoveOverlay(GridCoordinate coordinate, IInteractionContext& context)
{
    context.RemoveOverlayItemInstant(coordinate);
    const GridCell* cell = context.GetCellGrid().GetFullGrid(coordinate);
    if (cell && cell->IsFloor && cell->Item)
        context.AddProcessRequest(coordinate, cell->Item, coordinate, GridItemOp::ReachedFloor);
}

void RemoveBlock(MultiGridItem& parent, IInteractionContext& context)
{
    // The removals are started and not awaited, so this may return before they are done, while
    // what lies over each part is hit within the call.
    for (const GridCoordinate part : parent.Children)
    {
        context.Start(context.RemoveItemAsync(part));
        const GridCell* cell = context.GetCellGrid().GetFullGrid(part);
        if (cell && cell->Overlay)
            context.AddProcessRequestInstant(part, &parent, part, GridItemOp::FullOverlayDamage);
    }
}

} // namespace Vorsk::Switcher
