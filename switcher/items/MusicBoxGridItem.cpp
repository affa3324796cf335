/*
 * Answers hits while the goal still needs notes, and with the last one disables every music box on
 * the board. A disabled box counts as finished for missiles, so that they pick other targets.
 */
#include "switcher/items/MusicBoxGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/items/Goals.h"
#include "switcher/items/ItemReactions.h"

namespace Vorsk::Switcher
{

MusicBoxGridItem::MusicBoxGridItem(GridItemConfig config)
    : GridItem(GridItemType::MusicBox, config, GridColor::None)
{
}

Engine::Task<> MusicBoxGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (!IsHit(operation.Op))
        co_return;
    // Read once, before listeners run: 2 gives a note, 1 a note and the flip, 0 neither.
    const int missing = context.GetGoalsHandler().GetMusicBoxGoalAmount();
    if (missing > 0)
        OnHit.Raise();
    if (missing == 1)
        FlipAllMusicBoxes(context);
}

bool MusicBoxGridItem::IsSwitchedOff(const GridItem& item)
{
    return item.Type == GridItemType::MusicBox && static_cast<const MusicBoxGridItem&>(item).Disabled;
}

void MusicBoxGridItem::FlipAllMusicBoxes(IInteractionContext& context)
{
    const CellGrid& grid = context.GetCellGrid();
    for (int x = 0; x < grid.Width(); ++x)
        for (int y = 0; y < grid.Height(); ++y)
            if (auto* box = dynamic_cast<MusicBoxGridItem*>(grid.GetItem({x, y})))
            {
                // On the first flip, listeners still see the box enabled.
                box->OnStateFlip.Raise();
                box->Disabled = true;
            }
}

} // namespace Vorsk::Switcher
