#pragma once

#include "engine/base/OrderedMap.h"
#include "switcher/board/GridItemType.h"

namespace Vorsk::Switcher
{

// Counts for one level what the player collected and which power-ups and pairs were made. Missions and events
// read it.
class SwitcherStatCollector
{
public:
    Engine::OrderedMap<GridItemTypeColor, int> CollectedItems;
    Engine::OrderedMap<GridItemType, int> BoostersCreated;
    Engine::OrderedMap<PowerUpComboType, int> BoosterMergeCreated;

    void CollectItem(GridItemType type, GridColor color) { ++CollectedItems[{type, color}]; }
    void BoosterCreated(GridItemType type) { ++BoostersCreated[type]; }
    // A power-up that was placed rather than made does not count.
    void RemoveBoosterCreated(GridItemType type)
    {
        if (BoostersCreated.contains(type))
            --BoostersCreated[type];
    }
    void MergeBoostersCreated(GridItemType first, GridItemType second)
    {
        const PowerUpComboType combo = GetPowerUpCombo(first, second);
        if (combo != PowerUpComboType::None)
            ++BoosterMergeCreated[combo];
    }
};

} // namespace Vorsk::Switcher
