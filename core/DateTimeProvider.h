#pragma once

#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"

#include <chrono>

namespace Vorsk::Core
{

// The calendar time, for whatever goes on while the game is closed: lives, gifts, events.
class IDateTimeProvider
{
public:
    virtual ~IDateTimeProvider() = default;

    // Local time.
    virtual Engine::DateTime Now() const = 0;
    virtual Engine::DateTime UtcNow() const = 0;
    // The same, since a date knows its offset.
    Engine::DateTime UtcNowOffset() const { return UtcNow(); }
};

// The time at the start of the game, and what has passed since: whoever sets the device's clock meanwhile
// gets neither lives nor gifts for it.
class RealDateTimeProvider final : public IDateTimeProvider
{
public:
    explicit RealDateTimeProvider(const Engine::IClock& clock)
        : _clock(clock)
        , _start(clock.UtcNow())
        , _monotonicStart(clock.Monotonic())
    {
    }

    Engine::DateTime Now() const override { return UtcNow().ToLocal(); }
    Engine::DateTime UtcNow() const override
    {
        return _start +
               std::chrono::duration_cast<Engine::DateTime::Duration>(_clock.Monotonic() - _monotonicStart);
    }

private:
    const Engine::IClock& _clock;
    const Engine::DateTime _start;
    const std::chrono::nanoseconds _monotonicStart;
};

// How long ago something was noted. A moment still to come was noted while the device's clock was wrong: it
// counts as long past, or whoever waits for it would wait for months.
inline Engine::DateTime::Duration TimeSince(const Engine::DateTime& moment, const Engine::DateTime& now)
{
    return moment <= now ? now - moment : Engine::DateTime::Duration::max();
}

} // namespace Vorsk::Core
