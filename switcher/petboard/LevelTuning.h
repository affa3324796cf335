#pragma once

#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Switcher
{

// How fast and how strong everything on the two boards is. The game's own stands in
// content/tuning/rules.json.
struct LevelTuning
{
    SwitcherSimulationValues Board;
    ZandorSimulationValues Pets;
};
BOOST_DESCRIBE_STRUCT(LevelTuning, (), (Board, Pets))

} // namespace Vorsk::Switcher
