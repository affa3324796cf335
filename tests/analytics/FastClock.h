#pragma once

#include "engine/base/Clock.h"

namespace Vorsk::Tests
{

// A thousand times as fast as the real one, so that nobody waits for a back-off.
class FastClock final : public Engine::IClock
{
public:
    std::chrono::nanoseconds Monotonic() const override { return _clock.Monotonic() * 1000; }
    Engine::DateTime UtcNow() const override { return _clock.UtcNow(); }
    std::chrono::minutes LocalOffset() const override { return {}; }

private:
    Engine::SystemClock _clock;
};

} // namespace Vorsk::Tests
