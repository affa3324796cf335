#pragma once

#include "switcher/board/GridItemType.h"

#include <set>

namespace Vorsk::Game
{

// What the world hands to a level.
struct WorldToGameContext
{
    std::set<Switcher::GridColor> CousinsAvailable; // the colours whose pieces are dressed up for a party
    bool EndOfContent = false;                      // played for the show after the last level
};

} // namespace Vorsk::Game
