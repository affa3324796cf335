#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Core
{

class IDateTimeProvider;
class NotificationScheduler;
struct SharedEngineCallbacks;

// Invites players to come back who have left the game for days. It has to be made before all others who
// remind: an invitation gives way to whatever has its time.
class RetentionNotification
{
public:
    RetentionNotification(const NotificationScheduler& scheduler, const IDateTimeProvider& dates,
                          const SharedEngineCallbacks& callbacks);

private:
    Engine::Connection _focusLost;
};

} // namespace Vorsk::Core
