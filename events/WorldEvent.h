#pragma once

#include "economy/OvrinPayoutId.h"
#include "engine/base/DateTime.h"
#include "events/EventParticipation.h"
#include "online/EventId.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// What there is to collect in an event: for each level a reward, and how much it takes from the level before.
class WorldEvent
{
public:
    WorldEvent(Online::EventId id, std::vector<OvrinPayoutId> rewardStructure,
               std::vector<std::int32_t> targets, bool autoCleanUp);

    Online::EventId Id() const { return _id; }
    const std::vector<OvrinPayoutId>& RewardStructure() const { return _rewardStructure; }
    const std::vector<std::int32_t>& Targets() const { return _targets; }
    // An ended one needs nobody to clear it away.
    bool AutoCleanUp() const { return _autoCleanUp; }

    // How much of a total counts for the level. For the first it is the whole; for a later one it is below 0
    // until the levels before are complete, and never more than its target.
    std::int32_t NumCollectedAtRewardLevel(std::int32_t level, std::int32_t total) const;
    // How many levels a total completes.
    std::int32_t CalculateRewardLevel(std::int32_t total) const;

private:
    Online::EventId _id;
    std::vector<OvrinPayoutId> _rewardStructure;
    std::vector<std::int32_t> _targets;
    bool _autoCleanUp;
};

// What an event's bar shows.
class WorldEventState
{
public:
    WorldEventState(EventParticipation participation, WorldEvent event);

    Online::EventId EventId() const { return _participation.WorldEventId; }
    Engine::DateTime End() const { return _participation.End; }
    bool Finished() const { return _participation.Finished; }
    // Who has won everything is through, but pets are fed until the day is over.
    Engine::DateTime EndForPlayer() const
    {
        return Finished() && EventId() != Online::EventId::Nurture ? Engine::DateTime::FromUnixMilliseconds(0)
                                                                   : End();
    }
    std::int32_t RewardLevel() const { return _participation.RewardLevel; }
    std::int32_t CurrentTarget() const;
    std::int32_t TotalCollected() const { return _participation.NumCollected; }
    // Before so much of it was collected.
    WorldEventState Before(std::int32_t gain) const;

    std::int32_t NumCollected() const { return NumCollectedAtRewardLevel(RewardLevel()); }
    std::int32_t NumCollectedAtRewardLevel(std::int32_t level) const
    {
        return NumCollectedAtRewardLevel(level, TotalCollected());
    }
    std::int32_t NumCollectedAtRewardLevel(std::int32_t level, std::int32_t total) const
    {
        return _event.NumCollectedAtRewardLevel(level, total);
    }

private:
    EventParticipation _participation;
    WorldEvent _event;
};

} // namespace Vorsk::Shared
