#include "engine/base/DateTime.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>

namespace Engine
{

namespace
{

using namespace std::chrono;
using Duration = DateTime::Duration;

constexpr sys_days firstDay = sys_days(year(1) / January / 1);
constexpr Duration unixStart = sys_days() - firstDay;
constexpr Duration calendarEnd = sys_days(year(10000) / January / 1) - firstDay;

bool IsInCalendar(Duration reading)
{
    return reading >= Duration::zero() && reading < calendarEnd;
}

// Of the device's clock from universal time.
minutes LocalOffset(Duration unixTime)
{
    const std::time_t time = floor<seconds>(unixTime).count();
    tzset(); // the player may have travelled; localtime_r alone keeps to the first zone that it has seen
    std::tm local{};
    if (!localtime_r(&time, &local))
        return {};
    return duration_cast<minutes>(seconds(local.tm_gmtoff));
}

// Takes exactly `digits` digits from the front of the text.
bool TakeNumber(std::string_view& text, std::size_t digits, int& number)
{
    if (text.size() < digits)
        return false;
    number = 0;
    for (const char digit : text.substr(0, digits))
    {
        if (digit < '0' || digit > '9')
            return false;
        number = number * 10 + (digit - '0');
    }
    text.remove_prefix(digits);
    return true;
}

bool Take(std::string_view& text, char expected)
{
    if (!text.starts_with(expected))
        return false;
    text.remove_prefix(1);
    return true;
}

// ".5" is half a second; digits beyond the seventh are dropped.
bool TakeFraction(std::string_view& text, Duration& fraction)
{
    fraction = {};
    if (!Take(text, '.'))
        return true;
    Duration place = 1s;
    int digit = 0;
    if (!TakeNumber(text, 1, digit))
        return false;
    do
        fraction += digit * (place /= 10);
    while (TakeNumber(text, 1, digit));
    return true;
}

} // namespace

DateTime::DateTime(Duration reading, DateTimeKind kind, minutes offset)
    : _reading(reading)
    , _offset(offset)
    , _kind(kind)
{
    if (!IsInCalendar(reading))
        throw ArgumentOutOfRangeError("reading", "The date is not within the years 1 to 9999.");
}

DateTime::DateTime(year_month_day date, Duration timeOfDay, DateTimeKind kind)
    : DateTime(date.ok() ? sys_days(date) - firstDay + timeOfDay : calendarEnd, kind, {})
{
    if (kind != DateTimeKind::Local)
        return;
    const Duration moment = _reading - LocalOffset(_reading - unixStart);
    _offset = LocalOffset(moment - unixStart);
}

DateTime DateTime::UtcNow()
{
    return {unixStart + floor<Duration>(system_clock::now().time_since_epoch()), DateTimeKind::Utc, {}};
}

DateTime DateTime::Now()
{
    return UtcNow().ToLocal();
}

DateTime DateTime::FromUnixMilliseconds(std::int64_t unixTime)
{
    constexpr auto limit = floor<milliseconds>(calendarEnd);
    return {unixStart + std::clamp(milliseconds(unixTime), -limit, limit), DateTimeKind::Utc, {}};
}

std::int64_t DateTime::UnixMilliseconds() const
{
    return floor<milliseconds>(Moment() - unixStart).count();
}

// The first and the last hours of the calendar cannot be told on every clock: there a reading stops at the
// end.
DateTime DateTime::ToUtc() const
{
    return {std::clamp(Moment(), Duration::zero(), calendarEnd - Duration(1)), DateTimeKind::Utc, {}};
}

DateTime DateTime::ToLocal() const
{
    const Duration moment = ToUtc()._reading;
    const minutes offset = LocalOffset(moment - unixStart);
    if (!IsInCalendar(moment + offset))
        return {moment, DateTimeKind::Local, {}};
    return {moment + offset, DateTimeKind::Local, offset};
}

year_month_day DateTime::Date() const
{
    return firstDay + floor<days>(_reading);
}

DateTime::Duration DateTime::TimeOfDay() const
{
    return _reading - floor<days>(_reading);
}

DateTime DateTime::operator+(Duration duration) const
{
    return {_reading + std::clamp(duration, -calendarEnd, calendarEnd), _kind, _offset};
}

DateTime DateTime::operator-(Duration duration) const
{
    return *this + -std::clamp(duration, -calendarEnd, calendarEnd);
}

std::string DateTime::ToString() const
{
    const year_month_day date = Date();
    const hh_mm_ss time(TimeOfDay());
    char text[40];
    int length = std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02d.%07d", int(date.year()),
                               unsigned(date.month()), unsigned(date.day()), int(time.hours().count()),
                               int(time.minutes().count()), int(time.seconds().count()),
                               int(time.subseconds().count()));
    while (text[length - 1] == '0')
        --length;
    if (text[length - 1] == '.')
        --length;

    std::string result(text, length);
    if (_kind == DateTimeKind::Utc)
        result += 'Z';
    if (_kind == DateTimeKind::Local)
    {
        const int offset = static_cast<int>(std::abs(_offset.count()));
        std::snprintf(text, sizeof text, "%c%02d:%02d", _offset < 0min ? '-' : '+', offset / 60, offset % 60);
        result += text;
    }
    return result;
}

std::optional<DateTime> DateTime::Parse(std::string_view text)
{
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    Duration fraction{};
    const bool isDateAndTime = TakeNumber(text, 4, year) && Take(text, '-') && TakeNumber(text, 2, month) &&
                               Take(text, '-') && TakeNumber(text, 2, day) && Take(text, 'T') &&
                               TakeNumber(text, 2, hour) && Take(text, ':') && TakeNumber(text, 2, minute) &&
                               Take(text, ':') && TakeNumber(text, 2, second) && TakeFraction(text, fraction);
    const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!isDateAndTime || year == 0 || !date.ok() || hour > 23 || minute > 59 || second > 59)
        return std::nullopt;
    const Duration reading =
        sys_days(date) - firstDay + hours(hour) + minutes(minute) + seconds(second) + fraction;

    if (text.empty())
        return DateTime(reading, DateTimeKind::Unspecified, {});
    if (text == "Z")
        return DateTime(reading, DateTimeKind::Utc, {});

    const int sign = text.front() == '-' ? -1 : 1;
    int offsetHours = 0, offsetMinutes = 0;
    if (!(Take(text, '+') || Take(text, '-')) || !TakeNumber(text, 2, offsetHours) || !Take(text, ':') ||
        !TakeNumber(text, 2, offsetMinutes) || !text.empty() || offsetHours > 14 || offsetMinutes > 59)
        return std::nullopt;
    return DateTime(reading, DateTimeKind::Local, sign * (hours(offsetHours) + minutes(offsetMinutes)));
}

} // namespace Engine
