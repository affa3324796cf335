/*
 * Formats each event as it arrives and holds the lines back until a tick whose count divides by
 * ten.
 */
#include "analytics/TrackingLogEventSender.h"

#include "core/Debug.h"

#include <utility>

namespace Vorsk::Shared
{

TrackingLogEventSender::TrackingLogEventSender(IEventDispatcherHandler& handler)
    : _eventJournaled(
          handler.Add([this](const Dorvik::Client::RawEvent& event) { _lines.push_back(Format(event)); }))
{
}

void TrackingLogEventSender::Tick()
{
    if (++_tickCounter % 10 != 0)
        return;
    // Emptied before logging; later lines wait for the next turn.
    for (const std::string& line : std::exchange(_lines, {}))
        Debug::Log(line);
}

} // namespace Vorsk::Shared
