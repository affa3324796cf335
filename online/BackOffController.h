#pragma once

#include "engine/base/Clock.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <utility>

namespace Vorsk::Shared::Online
{

// Spaces the attempts to connect: 2 seconds after the first failure, then 4, 8, 16, and from then on 32. Only
// a connection that has held for a while ends the row: a server in trouble may let everybody in, and out
// again.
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

    void Open() { _openTime = _clock.Monotonic(); }

    // Answers whether there was a connection that has held.
    bool Close()
    {
        const auto opened = std::exchange(_openTime, std::nullopt);
        const bool hasHeld = opened && _clock.Monotonic() - *opened >= std::chrono::seconds(10);
        if (hasHeld)
            _fails = 0;
        return hasHeld;
    }

    bool CanConnect() const { return _fails == 0 || _clock.Monotonic() >= _canConnectTime; }

private:
    static constexpr int FailCap = 5;

    const Engine::IClock& _clock;
    int _fails = 0;
    std::chrono::nanoseconds _canConnectTime{};
    std::optional<std::chrono::nanoseconds> _openTime; // while a connection stands
};

} // namespace Vorsk::Shared::Online
