#pragma once

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Which lessons of home the player has had.
struct PlayerTutorialData
{
    bool hasSeenSocialGiftTutorial = false;
    bool hasSeenNeighbor1Tutorial = false;
    bool hasFirstSocialCoin = false; // the one that every player gets with the first friend
};
BOOST_DESCRIBE_STRUCT(PlayerTutorialData, (),
                      (hasSeenSocialGiftTutorial, hasSeenNeighbor1Tutorial, hasFirstSocialCoin))

} // namespace Vorsk::Shared
