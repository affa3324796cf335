#pragma once

#include <string>

namespace Vorsk::Core
{

// How the program was started. Whoever tests levels plays them without a player: their ends are not shown and
// nothing is offered.
struct ApplicationStart
{
    bool IsTesting = false;
    std::string LevelOverride = {}; // the text of a level, in place of the next one's file
};

} // namespace Vorsk::Core
