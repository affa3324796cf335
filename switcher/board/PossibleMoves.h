#pragma once

#include "switcher/board/Match.h"

#include <vector>

namespace Vorsk::Switcher
{

// Every swap that would make a match or fire a power-up, each once, in the order of the board.
std::vector<MatchFound> FindPossibleSwaps(const CellGrid& grid);

// Every power-up that a tap would fire.
std::vector<MatchFound> FindPossibleTaps(const CellGrid& grid);

} // namespace Vorsk::Switcher
