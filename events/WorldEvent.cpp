#include "events/WorldEvent.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Vorsk::Shared
{

WorldEvent::WorldEvent(Online::EventId id, std::vector<OvrinPayoutId> rewardStructure,
                       std::vector<std::int32_t> targets, bool autoCleanUp)
    : _id(id)
    , _rewardStructure(std::move(rewardStructure))
    , _targets(std::move(targets))
    , _autoCleanUp(autoCleanUp)
{
    if (_targets.size() != _rewardStructure.size())
        throw Engine::ArgumentError("Targets and rewards must have the same count");
}

std::int32_t WorldEvent::NumCollectedAtRewardLevel(std::int32_t level, std::int32_t total) const
{
    const std::int32_t last = std::min(static_cast<std::int32_t>(_targets.size()) - 1, level);
    if (last <= 0)
        return total;
    const auto target = _targets.begin() + last;
    return std::min(*target, std::accumulate(_targets.begin(), target, total, std::minus()));
}

std::int32_t WorldEvent::CalculateRewardLevel(std::int32_t total) const
{
    std::int32_t level = 0;
    for (const std::int32_t target : _targets)
    {
        if (total < target)
            break;
        total -= target;
        ++level;
    }
    return level;
}

WorldEventState::WorldEventState(EventParticipation participation, WorldEvent event)
    : _participation(std::move(participation))
    , _event(std::move(event))
{
}

WorldEventState WorldEventState::Before(std::int32_t gain) const
{
    WorldEventState before = *this;
    if (gain > 0)
    {
        std::int32_t& collected = before._participation.NumCollected;
        collected = std::max(collected - gain, 0); // a new round may have begun since
        const std::int32_t level = _event.CalculateRewardLevel(collected);
        const auto last = static_cast<std::int32_t>(_event.Targets().size()) - 1;
        before._participation.RewardLevel = std::min(level, last);
        before._participation.Finished = level > last; // it went on beyond the last reward
    }
    return before;
}

std::int32_t WorldEventState::CurrentTarget() const
{
    return _event.Targets().at(static_cast<std::size_t>(RewardLevel()));
}

} // namespace Vorsk::Shared
