#include "analytics/client/RawEvent.h"

#include "engine/base/DateTime.h"
#include "engine/base/Json.h"

namespace Vorsk::Dorvik::Client
{

std::string Format(const RawEvent& event)
{
    const std::string time = Engine::DateTime::FromUnixMilliseconds(event.created).ToString();
    std::string text = " ========> TRACKING[time=" + time + ", id=" + std::to_string(event.id) +
                       ", user=" + std::to_string(event.user) + ", session=" + std::to_string(event.session) +
                       "] : ";
    for (const auto& [name, value] : event.arg)
    {
        const auto* const plain = std::get_if<std::string>(&value);
        text += name + "='" + (plain ? *plain : Engine::ToJson(value)) + "' ";
    }
    return text;
}

} // namespace Vorsk::Dorvik::Client
