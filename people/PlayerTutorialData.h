#pragma once

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Which lessons of home the player has had.
struct PlayerTutorialData
{
    bool hasSeenSocialGiftTutorial = false;
    bool hasSeenNeighbor1Tutorial = false;
};
BOOST_DESCRIBE_STRUCT(PlayerTutorialData, (), (hasSeenSocialGiftTutorial, hasSeenNeighbor1Tutorial))

} // namespace Vorsk::Shared
