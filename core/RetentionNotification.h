#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Core
{

class IDateTimeProvider;
class NotificationScheduler;
struct SharedEngineCallbacks;

// Invites players to come back who have left the game for days.
class RetentionNotification
{
public:
    RetentionNotification(NotificationScheduler& scheduler, const IDateTimeProvider& dates,
                          const SharedEngineCallbacks& callbacks);

private:
    Engine::Connection _focusLost;
};

} // namespace Vorsk::Core
