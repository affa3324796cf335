#include "core/RetentionNotification.h"

#include "core/DateTimeProvider.h"
#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"

#include <chrono>
#include <utility>

namespace Vorsk::Core
{

using namespace std::chrono_literals;
using enum ComeBackNotifications;

RetentionNotification::RetentionNotification(NotificationScheduler& scheduler, const IDateTimeProvider& dates,
                                             const SharedEngineCallbacks& callbacks)
    : _focusLost(callbacks.OnFocusedLost.Connect(
          [&scheduler, &dates]
          {
              const std::chrono::sys_days today = dates.Now().ToLocal().Date();
              for (const auto& [days, reminder] : {std::pair(2, D2), {5, D5}, {7, D7}, {14, D14}})
                  scheduler.ScheduleComeBack(
                      {today + std::chrono::days(days), 19h, Engine::DateTimeKind::Local}, reminder);
          }))
{
}

} // namespace Vorsk::Core
