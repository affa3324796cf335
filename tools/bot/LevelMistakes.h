#pragma once

#include "switcher/board/LevelData.h"

#include <string>
#include <vector>

namespace Vorsk::Bot
{

// What ReadLevel lets through, but no player should meet: items that can't be made or never fall, goals that
// nobody reaches. One line each, with the column or cell, which count from 0, from the lower left.
std::vector<std::string> FindLevelMistakes(const Switcher::LevelData& level);

} // namespace Vorsk::Bot
