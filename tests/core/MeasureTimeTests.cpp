#include "core/MeasureTime.h"

#include <gtest/gtest.h>

namespace Vorsk::Core
{

using namespace std::chrono_literals;

TEST(MeasureTime, MeasuresOneThingAtATime)
{
    Engine::ManualClock clock;
    MeasureTime time(clock, "app_start");
    clock.Advance(2s);
    time.Start(7);
    time.LeaveOut(500ms);
    float told = 0;
    time.TimeMeasured = [&](float duration) { told = duration; };
    EXPECT_EQ(time.Stop(), 1500);
    EXPECT_EQ(told, 1500);
    EXPECT_EQ(time.Context(), MeasureTime::Subject("app_start"));
    EXPECT_EQ(time.Stop(), 0);
    EXPECT_EQ(time.LastDuration(), 1500);

    time.Start(7);
    clock.Advance(2500us);
    EXPECT_EQ(time.Stop(), 2);
    EXPECT_EQ(time.Context(), MeasureTime::Subject(7));
    time.Reset();
    EXPECT_EQ(time.Context(), std::nullopt);
    EXPECT_EQ(time.LastDuration(), 0);
}

} // namespace Vorsk::Core
