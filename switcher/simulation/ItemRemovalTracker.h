#pragma once

#include "switcher/board/CellGrid.h"

#include <array>

namespace Vorsk::Switcher
{

// How many items each column has lost since the last refill.
struct ItemRemovalTracker
{
    std::array<int, CellGrid::MaxWidth> RemovedItemsPerColumn{};

    void ClearCachedSpawnPositions() { RemovedItemsPerColumn.fill(0); }
};

} // namespace Vorsk::Switcher
