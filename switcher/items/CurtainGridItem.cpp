/*
 * Updates a curtain's counter as pieces fly to it, and removes the curtain when told that the
 * collection is complete. The amount itself is kept by the caller: ItemCollected only starts a
 * delayed update of the display.
 */
#include "switcher/items/CurtainGridItem.h"

#include "engine/base/FrameClock.h"
#include "switcher/items/ItemReactions.h"

#include <chrono>

namespace Vorsk::Switcher
{

namespace
{

constexpr int flightMilliseconds = 600;

} // namespace

CurtainGridItem::CurtainGridItem(GridColor color, GridItemConfig config)
    : GridItem(GridItemType::Curtain, config, color)
{
    PickHealth(config, {{GridItemConfig::Default, 1}}, "Invalid Curtain config.");
}

// The last pieces still fly to the counter when the curtain is told to open. They fly in the game's time, not
// in ticks.
Engine::Task<> CurtainGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op != GridItemOp::CollectionCompleted)
        co_return;
    // The board is held from idling for 0.7 s, a little longer than the 0.6 s wait before the
    // removal.
    context.PreventIdleState(0.7f);
    co_await context.GetFrameClock().DelayAsync(std::chrono::milliseconds(flightMilliseconds));
    OnKill.Raise();
    RemoveOverlay(operation.TargetCoordinate, context);
}

void CurtainGridItem::ItemCollected(GridColor color, GridCoordinate from, const int& amountNeeded,
                                    IInteractionContext& context)
{
    // If nobody answers the query, the piece counts as flying for 600 ms.
    const int milliseconds = CurtainCollectHit.Ask(color, from).value_or(flightMilliseconds);
    context.Start(CountAsync(milliseconds, amountNeeded, context));
}

Engine::Task<> CurtainGridItem::CountAsync(int milliseconds, const int& amountNeeded,
                                           IInteractionContext& context)
{
    // The amount is read through the reference after the wait, so it must outlive this task. If it
    // falls from 5 to 3 during the flight, 3 is shown.
    co_await context.GetFrameClock().DelayAsync(std::chrono::milliseconds(milliseconds));
    OnCounterSet.Raise(amountNeeded);
}

} // namespace Vorsk::Switcher
