/*
 * Moves the game's time by scaled real time and builds the longer waits out of single waits for
 * the next frame.
 */
#include "engine/base/FrameClock.h"

namespace Engine
{

void FrameClock::Advance(Duration realTime)
{
    // At scale 1 the count skips the trip through double, which is exact only up to 2^53.
    _delta = TimeScale == 1 ? realTime
                            : Duration(static_cast<Duration::rep>(realTime.count() * double(TimeScale)));
    _now += _delta;
    ++_frame;
}

void FrameClock::ResumeWaiting()
{
    Detail::ResumeAll(_waiters, nullptr);
}

Task<> FrameClock::FramesAsync(int count)
{
    for (int passed = 0; passed < count; ++passed)
        co_await NextFrame();
}

Task<> FrameClock::DelayAsync(Duration gameTime)
{
    const Duration end = _now + gameTime;
    do
        co_await NextFrame();
    while (_now < end);
}

Task<> FrameClock::WaitUntilAsync(std::function<bool()> condition)
{
    do
        co_await NextFrame();
    while (!condition());
}

} // namespace Engine
