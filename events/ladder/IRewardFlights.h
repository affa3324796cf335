#pragma once

#include "economy/Consumables.h"
#include "engine/base/Task.h"
#include "engine/stage/Ref.h"

#include <vector>

namespace Engine
{
class Rect;
}

namespace Vorsk::Shared
{

class RewardItemView;

// Sends rewards and gifts from a popup to where they belong: WorldEffectSequencer.
class IRewardFlights
{
public:
    virtual ~IRewardFlights() = default;

    // Takes the icons over; each shows the amount at its index. Without targets they vanish where they are.
    // Ends 1.5 s after they have left.
    virtual Engine::Task<> RewardSequence(std::vector<Engine::Ref<RewardItemView>> rewards,
                                          std::vector<ConsumableAmount> rewardData, bool noTargets,
                                          bool additionalEffects) = 0;
    // A friend's gift brings a pet back into its race. Ends when it has arrived.
    virtual Engine::Task<> RetrySocialBoosterSequence(Engine::Rect& giftRect, Engine::Rect& slotRect) = 0;
};

} // namespace Vorsk::Shared
