#pragma once

#include "engine/base/Clock.h"

#include <chrono>

namespace Vorsk::Shared
{

// How long the game has taken so far to let one play.
class StartTime
{
public:
    explicit StartTime(const Engine::IClock& clock)
        : _clock(clock)
        , _start(clock.Monotonic())
    {
    }

    std::chrono::nanoseconds Elapsed() const { return _clock.Monotonic() - _start; }
    // What has passed since then was not the game's time but the player's.
    void GoOnFrom(std::chrono::nanoseconds elapsed) { _start = _clock.Monotonic() - elapsed; }

private:
    const Engine::IClock& _clock;
    std::chrono::nanoseconds _start;
};

} // namespace Vorsk::Shared
