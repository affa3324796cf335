#pragma once

#include "economy/Rewards.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"

#include <vector>

namespace Vorsk::Shared
{

// How the world hands out what the player has got. It is in the wallet already.
class IRewardShow
{
public:
    virtual ~IRewardShow() = default;

    // Chests to open.
    virtual Engine::Task<> StartGenericHandoutPanel(std::vector<Reward> rewards) = 0;
    // Things that appear at these places of the screen and fly to where they belong. Nothing can be touched
    // meanwhile.
    virtual Engine::Task<> RewardSequence(std::vector<ConsumableAmount> rewards,
                                          std::vector<Engine::Vec3f> from) = 0;
};

} // namespace Vorsk::Shared
