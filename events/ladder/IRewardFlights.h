#pragma once

#include "economy/Consumables.h"
#include "engine/base/Task.h"
#include "engine/stage/Ref.h"

#include <vector>

namespace Vorsk::Shared
{

class RewardItemView;

// Sends rewards from a popup to the counters of the home screen: WorldEffectSequencer.
class IRewardFlights
{
public:
    virtual ~IRewardFlights() = default;

    // Takes the icons over; each shows the amount at its index. Without targets they vanish where they are.
    // Ends 1.5 s after they have left.
    virtual Engine::Task<> RewardSequence(std::vector<Engine::Ref<RewardItemView>> rewards,
                                          std::vector<ConsumableAmount> rewardData, bool noTargets,
                                          bool additionalEffects) = 0;
};

} // namespace Vorsk::Shared
