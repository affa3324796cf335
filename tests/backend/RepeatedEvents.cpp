#include "tests/backend/RepeatedEvents.h"

namespace Vorsk::Tests
{

boost::json::object RepeatedEvent::OfferFrom(std::int64_t now) const
{
    return {{"eventId", Id},
            {"type", Type},
            {"startTime", now},
            {"endTime", now + std::chrono::milliseconds(Length).count()},
            {"tier", 0},
            {"goalNumberOfLevels", Levels},
            {"pause", std::chrono::milliseconds(Pause).count()},
            {"groupSize", GroupSize}};
}

void RepeatedEvent::LiveADay(
    const std::function<int(int)>& draw,
    const std::function<void(const char* call, const boost::json::object& request)>& ask) const
{
    const boost::json::object event{{"id", Id}, {"type", Type}};
    if (draw(3) == 0)
        ask("WorldEventService.Close", event);
    if (draw(2) == 0)
        ask("WorldEventService.Join", event);
    ask("WorldEventService.Progress", {{"eventId", Id}, {"type", Type}, {"count", draw(3)}});
}

} // namespace Vorsk::Tests
