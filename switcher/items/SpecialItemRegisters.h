#pragma once

#include "switcher/board/GridCoordinate.h"

#include <map>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Vorsk::Switcher
{

class GridItem;

// Through these, power-ups and flying items that act at the same time keep out of each other's way. Nothing
// here is reset during a level.
struct SpecialItemRegisters
{
    // The earliest tick at which the next single colour bomb may go off.
    int ColorBombLastActivationTick = 0;

    // Combos of colour bomb and bomb: the next number, and the cells that the bombs of each have hit.
    int ColorBombBombIndex = 0;
    std::map<int, std::vector<GridCoordinate>> ColorBombBombTargets;

    // How many missiles fly at an item.
    std::unordered_map<const GridItem*, int> MissileActiveTargets;

    // Cells that flying items will land on.
    std::unordered_set<GridCoordinate> ButterflyActiveTargets;

    // Cells that the bottles of bottle spawners fly to.
    std::unordered_set<GridCoordinate> ActiveMilkBottleTargets;
};

} // namespace Vorsk::Switcher
