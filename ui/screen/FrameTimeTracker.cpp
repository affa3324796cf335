/*
 * Counts frame times in a histogram and reads percentiles from it. Tick records the clock's frame
 * length between Start and Stop, while a direct call of RecordFrameTime counts at any time. The
 * results stay readable after Stop, until Reset empties them.
 */
#include "ui/screen/FrameTimeTracker.h"

#include "engine/base/FrameClock.h"

#include <algorithm>
#include <cmath>

namespace Vorsk::Shared
{

// The ranges join without gaps: 9,999 gives 999 and 10,000 gives 900 + 100 = 1000. The longest
// time let in, 1,000,000, gives 2800, the last index.
int FrameTimeTracker::StepOf(int microseconds)
{
    if (microseconds < 10'000)
        return microseconds / 10;
    if (microseconds < 100'000)
        return 900 + microseconds / 100;
    return 1800 + microseconds / 1000;
}

// Answers the lower bound of a step: 16,670 falls in step 1066, which reads back as 166 * 100 =
// 16,600.
int FrameTimeTracker::StartOf(int step)
{
    if (step < 1000)
        return step * 10;
    if (step < 1900)
        return (step - 900) * 100;
    return (step - 1800) * 1000;
}

void FrameTimeTracker::Reset()
{
    _histogram.fill(0);
    _frameCount = 0;
    _longest = 0;
}

void FrameTimeTracker::Tick()
{
    if (_isStarted)
        RecordFrameTime(_clock.DeltaSeconds());
}

void FrameTimeTracker::RecordFrameTime(float deltaTime)
{
    // The clamp keeps the index within the table, also for negative times.
    const int time = int(std::clamp(deltaTime, 0.0f, 1.0f) * UsPerSecond);
    ++_histogram[std::size_t(StepOf(time))];
    ++_frameCount;
    _longest = std::max(_longest, time);
}

std::int64_t FrameTimeTracker::AtPart(double part) const
{
    // Which frame is sought, counted from the shortest: half of 5 frames is 2.5, so the third. Its
    // step is rounded down, so a percentile never exceeds Max.
    const auto rank = std::max<std::int64_t>(1, std::llround(std::ceil(part * _frameCount)));
    std::int64_t count = 0;
    for (int step = 0; step < StepCount; ++step)
        if ((count += _histogram[std::size_t(step)]) >= rank)
            return StartOf(step);
    return _longest;
}

FrameTimeMetrics FrameTimeTracker::GetMetrics() const
{
    if (_frameCount == 0)
        return {};
    return {AtPart(0.5),   AtPart(0.9),    AtPart(0.95), AtPart(0.99),
            AtPart(0.999), AtPart(0.9999), _longest,     _frameCount};
}

std::string FrameTimeTracker::ToString() const
{
    const FrameTimeMetrics metrics = GetMetrics();
    std::string text = "FrameTimeTracker: FrameCount=" + std::to_string(metrics.FrameCount);
    const auto add = [&](const char* name, std::int64_t time)
    { text += std::string(", ") + name + "=" + std::to_string(time); };
    add("P50", metrics.P50);
    add("P90", metrics.P90);
    add("P95", metrics.P95);
    add("P99", metrics.P99);
    add("P999", metrics.P999);
    add("P9999", metrics.P9999);
    add("Max", metrics.Max);
    return text;
}

} // namespace Vorsk::Shared
