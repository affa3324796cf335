#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Shared
{
class EventPopups;
class IFeatureUnlockManager;
class IUserProfileManager;
class WorldEventManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Announces an event that has begun while the player was away. Each once, and one a visit.
class EventStartPromotion
{
public:
    EventStartPromotion(Shared::EventPopups& popups, Shared::WorldEventManager& events,
                        const Shared::IFeatureUnlockManager& features,
                        const Shared::IUserProfileManager& profiles)
        : _popups(popups)
        , _events(events)
        , _features(features)
        , _profiles(profiles)
    {
    }

    void PromoteNonSeenStartedEvents() { _tasks.Start(PromoteAsync()); }

private:
    Engine::Task<> PromoteAsync();

    Shared::EventPopups& _popups;
    Shared::WorldEventManager& _events;
    const Shared::IFeatureUnlockManager& _features;
    const Shared::IUserProfileManager& _profiles;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
