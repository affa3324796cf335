/*
 * Checks DateTime as text, as a moment, as a count of milliseconds and in the zone of the device.
 * Parse gives an empty optional for bad text, while arithmetic and construction throw when they
 * leave the calendar. The tests of local time share the TZ variable of the process, which their
 * fixture sets and resets.
 */
#include "engine/base/DateTime.h"
#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <limits>

namespace
{

using Engine::DateTime;
using Engine::DateTimeKind;
using namespace std::chrono_literals;

TEST(DateTime, TextSurvivesARoundTrip)
{
    for (const char* text :
         {"0001-01-01T00:00:00", "0001-01-01T00:00:00+14:00", "9999-12-31T23:59:59.9999999Z",
          "2024-02-29T12:30:00.5Z", "2024-02-29T12:30:10.0000001", "1969-12-31T23:59:59-03:30"})
    {
        const std::optional<DateTime> time = DateTime::Parse(text);
        ASSERT_TRUE(time) << text;
        EXPECT_EQ(time->ToString(), text);
    }
    // The eighth digit is cut off, not rounded: 0.12345678 becomes 0.1234567, where rounding would
    // end in 8.
    EXPECT_EQ(DateTime::Parse("2024-02-29T12:30:00.12345678Z")->ToString(), "2024-02-29T12:30:00.1234567Z");
}

TEST(DateTime, RefusesWhatIsNoDateAndTime)
{
    for (const char* text :
         {"", "2024-02-29", "2023-02-29T00:00:00Z", "0000-01-01T00:00:00", "2024-02-29T24:00:00",
          "2024-02-29T12:60:00", "2024-02-29T12:30:00.", "2024-02-29T12:30:00z", "2024-02-29T12:30:00Zx",
          "2024-02-29T12:30:00+2:00", "2024-02-29T12:30:00+15:00", "2024-02-29T12:30:00+02:00 ",
          "+024-02-29T12:30:00"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, ComparesMomentsAcrossClocks)
{
    const DateTime utc = *DateTime::Parse("2024-03-01T00:30:00Z");
    const DateTime local = *DateTime::Parse("2024-03-01T02:30:00+02:00");
    EXPECT_EQ(utc, local);
    // Equality looks at the moment, 02:30+02:00 being 00:30Z, so the hash must not depend on the
    // offset either.
    EXPECT_EQ(std::hash<DateTime>()(utc), std::hash<DateTime>()(local));
    EXPECT_EQ(local.ToUtc().ToString(), "2024-03-01T00:30:00Z");
    EXPECT_LT(utc, local + DateTime::Duration(1));
    EXPECT_EQ((local + 24h) - utc, 24h);
}

TEST(DateTime, CountsUnixMilliseconds)
{
    EXPECT_EQ(DateTime::FromUnixMilliseconds(1'709'209'800'500).ToString(), "2024-02-29T12:30:00.5Z");
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToString(), "1969-12-31T23:59:59.999Z");
    // Fractions go towards the past: -0.001 ms counts as -1, not as 0.
    EXPECT_EQ((DateTime::FromUnixMilliseconds(0) - 1us).UnixMilliseconds(), -1);
    EXPECT_EQ(DateTime().UnixMilliseconds(), -62'135'596'800'000);
}

TEST(DateTime, StaysWithinTheCalendar)
{
    using Engine::ArgumentOutOfRangeError;
    EXPECT_THROW(DateTime::FromUnixMilliseconds(std::numeric_limits<std::int64_t>::max()),
                 ArgumentOutOfRangeError);
    EXPECT_THROW(DateTime::FromUnixMilliseconds(std::numeric_limits<std::int64_t>::min()),
                 ArgumentOutOfRangeError);
    EXPECT_THROW(DateTime::UtcNow() + DateTime::Duration::max(), ArgumentOutOfRangeError);
    // The smallest duration has no positive counterpart, so a subtraction done by negating it
    // would overflow before the range check.
    EXPECT_THROW(DateTime::UtcNow() - DateTime::Duration::min(), ArgumentOutOfRangeError);
    EXPECT_THROW(DateTime() - 1us, ArgumentOutOfRangeError);
    EXPECT_THROW(DateTime(std::chrono::year(2023) / 2 / 29, 0s), ArgumentOutOfRangeError);
}

class LocalTime : public testing::Test
{
protected:
    LocalTime() { SetZone("EST5EDT,M3.2.0,M11.1.0"); }
    // Sets UTC rather than the zone found at the start, so later tests in this process do not run
    // in the zone of this one.
    ~LocalTime() override { SetZone("UTC0"); }

    static void SetZone(const char* zone) { setenv("TZ", zone, 1); }
};

TEST_F(LocalTime, FollowsTheZoneOfTheDevice)
{
    EXPECT_EQ(DateTime::Parse("2024-01-01T00:00:00Z")->ToLocal().ToString(), "2023-12-31T19:00:00-05:00");
    EXPECT_EQ(DateTime::Parse("2024-07-01T00:00:00Z")->ToLocal().ToString(), "2024-06-30T20:00:00-04:00");
    EXPECT_EQ(DateTime(std::chrono::year(2024) / 7 / 1, 8h, DateTimeKind::Local).ToUtc().TimeOfDay(), 12h);
    // Five hours behind UTC the first moment of the calendar would fall before the year 1; the
    // conversion stays at that first moment instead of throwing.
    EXPECT_EQ(DateTime().ToLocal(), DateTime());
    EXPECT_EQ(DateTime::Parse("0001-01-01T00:00:00+14:00")->ToLocal(), DateTime());
    // The zone has to be read anew for each conversion: one remembered from above would give 19:00
    // of the day before.
    SetZone("JST-9"); // the player has landed
    EXPECT_EQ(DateTime::Parse("2024-01-01T00:00:00Z")->ToLocal().ToString(), "2024-01-01T09:00:00+09:00");
}

} // namespace
