/*
 * Counts down to a moment and writes the remaining time as text, in a format that depends on how
 * much is left. Setting a time starts the count, each fixed update compares it with what is shown,
 * and the end raises TimeIsUp once. A fixed text stops the count without that event.
 */
#include "ui/views/CountdownText.h"

#include <algorithm>
#include <chrono>
#include <string_view>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

std::string FormatTimeSpan(Engine::DateTime::Duration span, const std::string& format)
{
    // Whole seconds, rounded down: 59.9 seconds count as 59.
    const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(span).count();
    const auto valueOf = [&](char letter) -> std::int64_t
    {
        switch (letter)
        {
        case 'd':
            // Days don't wrap, the smaller units do: 90061 seconds are 1 day, 1 hour, 1 minute and
            // 1 second.
            return seconds / 86400;
        case 'h':
            return seconds / 3600 % 24;
        case 'm':
            return seconds / 60 % 60;
        default:
            return seconds % 60;
        }
    };
    std::string text;
    for (std::size_t at = 0; at < format.size();)
    {
        const char letter = format[at];
        if (letter == '\\')
        {
            // A backslash takes the next character as it is. At the very end of the format substr
            // yields nothing.
            text += format.substr(at + 1, 1);
            at += 2;
        }
        else if (letter == '\'')
        {
            // Without a closing quote, the rest of the format is literal text.
            const std::size_t end = std::min(format.find('\'', at + 1), format.size());
            text += format.substr(at + 1, end - at - 1);
            at = end + 1;
        }
        else if (std::string_view("dhms").find(letter) != std::string_view::npos)
        {
            // The length of the run is the least number of digits: 5 hours give "05" for hh and
            // "5" for h.
            const std::size_t end = std::min(format.find_first_not_of(letter, at), format.size());
            const std::string digits = std::to_string(valueOf(letter));
            // The inner minimum keeps the unsigned difference from wrapping when there are more
            // digits than letters, as with 120 days for d.
            text += std::string(end - at - std::min(digits.size(), end - at), '0') + digits;
            at = end;
        }
        else
        {
            text += letter;
            ++at;
        }
    }
    return text;
}

void CountdownText::SetExpireDateTime(Engine::DateTime time)
{
    _expireDateTime = time;
    // No remaining time has this value, so the next update writes the text even if the second is
    // the same as before.
    _shownSeconds = -1;
    _isCountingDown = true;
}

void CountdownText::SetExpireTimeSpan(Engine::DateTime::Duration span)
{
    // What was never begun has been over for longer than there are dates.
    SetExpireDateTime(_dates->UtcNow() + std::max(span, Engine::DateTime::Duration()));
}

void CountdownText::SetText(const std::string& overrideText)
{
    _expireDateTime = Engine::DateTime::FromUnixMilliseconds(0);
    _isCountingDown = false;
    text->Content = overrideText;
}

void CountdownText::OnStart()
{
    _hourFormat = _texts->GetSharedString("HourFormat");
    _dayFormat = _texts->GetSharedString("DayFormat");
    _weekFormat = _texts->GetSharedString("WeekFormat");
}

void CountdownText::OnFixedUpdate()
{
    if (!_isCountingDown)
        return;
    const Engine::DateTime::Duration remaining = ExpireTimeSpan();
    if (remaining <= 0s)
    {
        // Cleared before the event, so a listener may set a new time and it keeps counting.
        _isCountingDown = false;
        text->Content = _words->Get(stringReference);
        return TimeIsUp.Raise();
    }
    const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(remaining).count();
    // Spares building the same text again in updates within one second.
    if (seconds == _shownSeconds)
        return;
    _shownSeconds = seconds;
    // The limits belong to the smaller format: exactly 24 hours still use _dayFormat and exactly
    // one hour _hourFormat, while 25 hours use _weekFormat.
    text->Content = FormatTimeSpan(remaining, remaining > 24h  ? _weekFormat
                                              : remaining > 1h ? _dayFormat
                                                               : _hourFormat);
}

} // namespace Vorsk::Shared
