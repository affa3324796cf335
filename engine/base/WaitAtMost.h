#pragma once

#include "engine/base/FrameClock.h"

#include <functional>

namespace Engine
{

// Waits until the condition holds, but no longer than that. Answers whether it does. What holds already takes
// no frame.
inline Task<bool> WaitAtMost(FrameClock& clock, FrameClock::Duration patience,
                             std::function<bool()> condition)
{
    const FrameClock::Duration end = clock.Now() + patience;
    while (!condition() && clock.Now() < end)
        co_await clock.NextFrame();
    co_return condition();
}

} // namespace Engine
