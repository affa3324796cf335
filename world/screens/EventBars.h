#pragma once

#include "engine/base/TaskScope.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"

namespace Vorsk::Shared
{
class CollectionManager;
struct EventParticipation;
class IFeatureUnlockManager;
class WorldEventManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class WorldUIController;

// Which events have their bars at home, and what these show when they appear.
class EventBars
{
public:
    EventBars(const WorldUIController& views, const Shared::WorldEventManager& events,
              const Shared::IFeatureUnlockManager& features, const Shared::CollectionManager& collection)
        : _views(views)
        , _events(events)
        , _features(features)
        , _collection(collection)
    {
    }

    // `delayOneLevel`: as they were before the level that was just won.
    void InitEventData(bool delayOneLevel);
    // Nothing for a feature that is no event, or whose event doesn't run.
    void ShowEventIconOnFeatureUnlock(Shared::FeatureId id);

private:
    void InitBar(const Shared::EventParticipation& participation, bool delayOneLevel);
    bool IsRunning(Shared::Online::EventId event) const;

    const WorldUIController& _views;
    const Shared::WorldEventManager& _events;
    const Shared::IFeatureUnlockManager& _features;
    const Shared::CollectionManager& _collection;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
