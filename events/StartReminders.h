#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Core
{
class NotificationScheduler;
struct SharedEngineCallbacks;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class IFeatureUnlockManager;
class ILevelProgressionManager;
class OnlineEventManager;

// Reminds players who are away that a race or the duels begin, if they can take part.
class StartReminders
{
public:
    StartReminders(const OnlineEventManager& events, const IFeatureUnlockManager& features,
                   const ILevelProgressionManager& progression, Core::NotificationScheduler& notifications,
                   const Core::SharedEngineCallbacks& engine);

private:
    void Schedule();

    const OnlineEventManager& _events;
    const IFeatureUnlockManager& _features;
    const ILevelProgressionManager& _progression;
    Core::NotificationScheduler& _notifications;
    Engine::Connection _focusLost;
};

} // namespace Vorsk::Shared
