#pragma once

#include "core/storage/Storage.h"
#include "economy/Rewards.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "events/WorldEvent.h"
#include "switcher/board/GridItemType.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

class IFeatureUnlockManager;

// The events that the device runs by its clock. Some take turns; the player joins them by himself, and what
// he collects in levels leads from reward to reward. Duels and the show after the last level are only counted
// here: who runs them joins and ends them.
class WorldEventManager final : public Engine::IFixedTickable
{
public:
    WorldEventManager(IMutableStorage<std::vector<EventParticipation>>& storage,
                      const Core::IDateTimeProvider& dates, const IFeatureUnlockManager& features,
                      const RewardDataController& rewards);

    // Raised once for each participation.
    Engine::Event<const EventParticipation&> OnParticipationEndReached;

    // Leaves what is over and joins what has begun.
    void UpdateParticipations();
    // False when it isn't the event's turn. Nobody should join twice.
    bool TryJoinEvent(Online::EventId event) { return TryJoin(event, {}); }
    bool TryJoinEventCustomEndTime(Online::EventId event, Engine::DateTime end)
    {
        return TryJoin(event, end);
    }
    // Nothing when no round will come.
    std::optional<Engine::DateTime> FetchNextEventStart(Online::EventId event) const;

    // Answers the rewards that are reached by it. Saving is left to the caller.
    std::vector<Reward> Collect(Online::EventId event, std::int32_t value, bool autoCollectRewards);
    void SaveParticipation() { _storage.Save(); }

    // While the show after the last level runs, there is no nurture event.
    std::vector<EventParticipation> GetParticipation() const;
    std::optional<EventParticipation> FindParticipation(Online::EventId event) const;
    bool IsParticipating(Online::EventId event) const { return FindParticipation(event).has_value(); }
    bool IsEventFinished(Online::EventId event) const;
    // The nurture event ends during the show, too.
    bool IsOver(Online::EventId event) const;
    std::optional<WorldEventState> GetWorldEventState(Online::EventId event) const;

    // Nothing for what is no such event.
    std::optional<WorldEvent> GetWorldEvent(Online::EventId event) const;
    std::int32_t CalculateRewardLevel(Online::EventId event, std::int32_t totalCollected) const;
    // What an event counts in a level.
    static Switcher::GridItemTypeColor GetCollectionKey(Online::EventId event);

    void SeenPopup(Online::EventId event);
    void MoveEnd(Online::EventId event, Engine::DateTime end);
    bool CleanUpEvent(Online::EventId event);
    void ResetAll();

    // To be handed out later. Nothing in the game uses this.
    std::vector<Reward> CollectedRewards;

    void FixedTick() override;

private:
    bool TryJoin(Online::EventId event, std::optional<Engine::DateTime> end);
    EventParticipation* FindStored(Online::EventId event) const;
    EventParticipation* Find(Online::EventId event) const;
    void CorrectFaultyRewardLevels();

    IMutableStorage<std::vector<EventParticipation>>& _storage;
    const Core::IDateTimeProvider& _dates;
    const IFeatureUnlockManager& _features;
    const RewardDataController& _rewards;
};

} // namespace Vorsk::Shared
