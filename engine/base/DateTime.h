#pragma once

#include <chrono>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <ratio>
#include <string>
#include <string_view>

namespace Engine
{

enum class DateTimeKind
{
    Unspecified,
    Utc,
    Local
};

// A date and a time of day from year 1 to 9999, exact to 100 nanoseconds. It keeps the clock that it was read
// from, yet compares and subtracts as the moment that it means; an unspecified one counts as universal time.
class DateTime
{
public:
    using Duration = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

    // The earliest moment, of no specified kind.
    constexpr DateTime() = default;
    // Throws ArgumentOutOfRangeError when there is no such date.
    DateTime(std::chrono::year_month_day date, Duration timeOfDay, DateTimeKind kind = DateTimeKind::Utc);

    static DateTime UtcNow();
    static DateTime Now();
    static DateTime FromUnixMilliseconds(std::int64_t milliseconds);

    // Reads what ToString writes; also fewer or no digits of a second's fraction. Empty for any other text.
    static std::optional<DateTime> Parse(std::string_view text);
    // "2024-02-29T12:30:00.5Z": up to seven digits of a fraction, then "Z", the offset "+02:00" of a local
    // time, or nothing when the kind is unspecified.
    std::string ToString() const;

    // Rounded down.
    std::int64_t UnixMilliseconds() const;
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    DateTimeKind Kind() const { return _kind; }
    std::chrono::year_month_day Date() const;
    Duration TimeOfDay() const;

    friend bool operator==(const DateTime& left, const DateTime& right)
    {
        return left.Moment() == right.Moment();
    }
    friend std::strong_ordering operator<=>(const DateTime& left, const DateTime& right)
    {
        return left.Moment().count() <=> right.Moment().count();
    }

    // Throw ArgumentOutOfRangeError when the result leaves the calendar.
    DateTime operator+(Duration duration) const;
    DateTime operator-(Duration duration) const;
    DateTime& operator+=(Duration duration) { return *this = *this + duration; }
    DateTime& operator-=(Duration duration) { return *this = *this - duration; }
    friend Duration operator-(const DateTime& left, const DateTime& right)
    {
        return left.Moment() - right.Moment();
    }

private:
    DateTime(Duration reading, DateTimeKind kind, std::chrono::minutes offset);

    // Since the start of year 1, in universal time.
    Duration Moment() const { return _reading - _offset; }

    Duration _reading{};            // since the start of year 1, as the clock shows it
    std::chrono::minutes _offset{}; // of the clock from universal time
    DateTimeKind _kind = DateTimeKind::Unspecified;

    friend struct std::hash<DateTime>;
};

} // namespace Engine

template <>
struct std::hash<Engine::DateTime>
{
    std::size_t operator()(const Engine::DateTime& value) const noexcept
    {
        return std::hash<std::int64_t>()(value.Moment().count());
    }
};
