/*
 * Moves a manual clock by hand to show that setting the time of day leaves a running stopwatch
 * alone, then compares the offset the system clock reports with the one found by converting a
 * time.
 */
#include "engine/base/Clock.h"

#include <gtest/gtest.h>

#include <chrono>

using namespace Engine;
using namespace std::chrono_literals;

TEST(Clock, SettingTheTimeOfDayDoesNotDisturbMeasurements)
{
    ManualClock clock;
    Stopwatch stopwatch(clock);
    clock.Advance(5s);
    EXPECT_EQ(stopwatch.ElapsedSeconds(), 0);
    stopwatch.Start();

    const DateTime start = clock.UtcNow();
    clock.Advance(1500ms);
    EXPECT_EQ(clock.UtcNow() - start, 1500ms);
    clock.SetUtcNow(start - 24h);
    clock.Advance(500ms);
    EXPECT_EQ(clock.UtcNow() - start, 500ms - 24h);

    // A second Start keeps what was measured: 1.5 s + 0.5 s = 2 s, though the day was set back in
    // between.
    stopwatch.Start();
    EXPECT_EQ(stopwatch.ElapsedSeconds(), 2);
    stopwatch.Restart();
    EXPECT_EQ(stopwatch.ElapsedSeconds(), 0);
}

TEST(Clock, SystemOffsetIsThatOfTheLocalTime)
{
    const SystemClock clock;
    const DateTime utc = clock.UtcNow();
    EXPECT_EQ(utc.Kind(), DateTimeKind::Utc);
    const DateTime local = utc.ToLocal();
    const auto offset = std::chrono::sys_days(local.Date()) + local.TimeOfDay() -
                        (std::chrono::sys_days(utc.Date()) + utc.TimeOfDay());
    EXPECT_EQ(clock.LocalOffset(), offset);
}
