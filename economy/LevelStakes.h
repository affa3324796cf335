#pragma once

#include "economy/Consumables.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <vector>

namespace Vorsk::Shared
{

// What the player has put into his last level by pressing play.
struct LevelStakes
{
    int Lives = 0;
    std::vector<Consumable> Boosters = {};
    int Streak = 0;
    std::optional<int> Attempt = {}; // how often he had tried it before
    bool IsLevelShown = true;        // until then he gets them back, also when the game is killed
};
BOOST_DESCRIBE_STRUCT(LevelStakes, (), (Lives, Boosters, Streak, Attempt, IsLevelShown))

} // namespace Vorsk::Shared
