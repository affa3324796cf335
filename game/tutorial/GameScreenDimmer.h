#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Game
{

// Shows the board above the dimmed screen, and darkens all of its cells but some.
class GameScreenDimmer
{
public:
    void StartDimmer() {}
    void CloseDimmer() {}

    void SetupTileDimmingExcludedCoord(const Switcher::CellGrid&,
                                       const std::vector<Switcher::GridCoordinate>& /*excludeCoords*/)
    {
    }
    void RemoveAllTileDimming() {}
};

} // namespace Vorsk::Game
