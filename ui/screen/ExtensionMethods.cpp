/*
 * Turns numbers and time spans into text for players and finds flag sprites by country code; the
 * functions share no state and don't call each other.
 */
#include "ui/screen/ExtensionMethods.h"

#include "engine/stage/DataValue.h"
#include "engine/stage/Sprite.h"

namespace Vorsk::Shared
{

std::string WithThousandsApart(std::int64_t number)
{
    std::string text = std::to_string(number);
    const int digits = number < 0 ? 1 : 0;
    // Goes from the right, so an insertion doesn't shift the places still to come: 1234567 becomes
    // "1234 567", then "1 234 567". For -123456 it stops before a space would follow the minus.
    for (int place = static_cast<int>(text.size()) - 3; place > digits; place -= 3)
        text.insert(static_cast<std::size_t>(place), 1, ' ');
    return text;
}

std::string ToAgoString(Engine::DateTime::Duration span)
{
    using namespace std::chrono;
    if (span == span.zero())
        return "";
    // Exactly 99 days still reads "99 days ago".
    if (span > days(99))
        return "Long ago";
    // Negative spans end here too.
    if (span < minutes(1))
        return "Just now";
    if (span < hours(1))
        return std::to_string(duration_cast<minutes>(span).count()) + " min ago";
    if (span < days(1))
        return std::to_string(duration_cast<hours>(span).count()) + " h ago";
    const auto count = duration_cast<days>(span).count();
    return std::to_string(count) + (count == 1 ? " day ago" : " days ago");
}

Engine::Asset<Engine::Sprite> GetFlagSprite(Engine::Assets& assets,
                                            const std::optional<std::string>& countryCode)
{
    const bool isCode = countryCode && countryCode->size() == 2; // others may send anything
    // A code of two letters without a sprite ends at the same flag as no code; an error from that
    // second lookup reaches the caller.
    try
    {
        return assets.Get<Engine::Sprite>("flags/" + (isCode ? *countryCode : "ZZ"));
    }
    catch (const Engine::ContentError&)
    {
        return assets.Get<Engine::Sprite>("flags/ZZ");
    }
}

} // namespace Vorsk::Shared
