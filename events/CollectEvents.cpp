/*
 * Holds the table of events that count an item in won levels, and finds an entry by its id. The
 * table is static and constant, so spans and pointers into it stay valid while the program runs.
 * Whoever walks through it meets the events in the order written here.
 */
#include "events/CollectEvents.h"

#include "economy/Rewards.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::EventId;
using Switcher::GridColor;
using Switcher::GridItemType;

std::span<const CollectEvent> CollectEvents()
{
    static constexpr CollectEvent events[] = {
        {.Id = EventId::HatOfPossibility,
         .Item = {GridItemType::Piece, GridColor::Green},
         .Ladder = RewardStructure::HatOfP,
         .LostOneText = "OutOfMoves_Pieces", // leaves come by threes
         .LostText = "OutOfMoves_Pieces",
         .PrizeReason = "pawsome_prizes_event",
         .IconName = "PawsomePrizesEventIcon",
         .LadderName = "PawsomePrizesEventRewardLadder"},
        {.Id = EventId::BombBlast,
         .Item = {GridItemType::Bomb, GridColor::None},
         .Ladder = RewardStructure::BombBlast,
         .LostOneText = "OutOfMoves_OneBomb",
         .LostText = "OutOfMoves_Bomb",
         .PrizeReason = "bomb_blast_event",
         .IconName = "BombBlastEventIcon",
         .LadderName = "BombBlastEventRewardLadder"},
    };
    return events;
}

const CollectEvent* FindCollectEvent(EventId id)
{
    const auto found = std::ranges::find(CollectEvents(), id, &CollectEvent::Id);
    // Both calls give a span over the same table, so their iterators may be compared.
    return found == CollectEvents().end() ? nullptr : &*found;
}

} // namespace Vorsk::Shared
