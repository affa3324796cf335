#pragma once

#include "engine/base/Clock.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Shared::Online
{

// Spaces the attempts to connect: 2 seconds after the first failure, then 4, 8, 16, and from then on 32.
class BackOffController
{
public:
    explicit BackOffController(const Engine::IClock& clock)
        : _clock(clock)
    {
    }

    void IncrementFails()
    {
        _fails = std::min(_fails + 1, FailCap);
        _canConnectTime = _clock.Monotonic() + std::chrono::seconds(1 << _fails);
    }

    void ResetFails()
    {
        _fails = 0;
        _resetTime = _clock.Monotonic();
    }

    // Whoever lets the game in and shows it out again is a failure, too.
    bool HasLasted() const { return _clock.Monotonic() - _resetTime >= std::chrono::seconds(2); }

    bool CanConnect() const { return _fails == 0 || _clock.Monotonic() >= _canConnectTime; }

private:
    static constexpr int FailCap = 5;

    const Engine::IClock& _clock;
    int _fails = 0;
    std::chrono::nanoseconds _canConnectTime{};
    std::chrono::nanoseconds _resetTime{};
};

} // namespace Vorsk::Shared::Online
