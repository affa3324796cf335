#pragma once

#include "economy/OvrinPayoutId.h"
#include "online/EventId.h"
#include "switcher/board/GridItemType.h"

#include <span>
#include <vector>

namespace Vorsk::Shared
{

// An event that counts something in each level that is won.
struct CollectEvent
{
    Online::EventId Id;
    Switcher::GridItemTypeColor Item; // what it counts
    std::vector<OvrinPayoutId> (*Ladder)();

    // What a level that is given up costs: one, or several.
    const char* LostOneText;
    const char* LostText;

    // As reports name its prizes, its bar at home and its ladder.
    const char* PrizeReason;
    const char* IconName;
    const char* LadderName;
};

// In the order of their turns.
std::span<const CollectEvent> CollectEvents();
// Nothing for other events.
const CollectEvent* FindCollectEvent(Online::EventId id);

} // namespace Vorsk::Shared
