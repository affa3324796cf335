#include "analytics/client/RawEvent.h"

#include "engine/base/DateTime.h"

#include <utility>

namespace Vorsk::Dorvik::Client
{

namespace
{

// Always with three digits behind the seconds.
std::string TimeText(std::int64_t unixMilliseconds)
{
    const std::int64_t fraction = unixMilliseconds % 1000;
    std::string time = Engine::DateTime::FromUnixMilliseconds(unixMilliseconds - fraction).ToString();
    time.pop_back(); // the "Z"
    return std::move(time) + "." + std::to_string(1000 + fraction).substr(1) + "Z";
}

} // namespace

std::string Format(const RawEvent& event)
{
    std::string text = " ========> TRACKING[time=" + TimeText(event.created) +
                       ", id=" + std::to_string(event.id) + ", user=" + std::to_string(event.user) +
                       ", session=" + std::to_string(event.session) + "] : ";
    for (const auto& [name, value] : event.arg)
        text += name + "='" + TextOf(value).value_or("") + "' ";
    return text;
}

} // namespace Vorsk::Dorvik::Client
