#pragma once

#include "levels/FeatureId.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <vector>

namespace Vorsk::Shared
{

// Which lessons of home the player has had.
struct PlayerTutorialData
{
    bool hasSeenSocialGiftTutorial = false;
    bool hasSeenNeighbor1Tutorial = false;
    // The friends' page was open before there was anybody on it: friends who come are the first.
    bool awaitsFirstFriend = false;
    // Those that come with a feature. Nothing is known of them before the first visit of home.
    std::optional<std::vector<FeatureId>> finishedLessons = {};
};
BOOST_DESCRIBE_STRUCT(PlayerTutorialData, (),
                      (hasSeenSocialGiftTutorial, hasSeenNeighbor1Tutorial, awaitsFirstFriend,
                       finishedLessons))

} // namespace Vorsk::Shared
