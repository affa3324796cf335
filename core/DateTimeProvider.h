#pragma once

#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"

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

class RealDateTimeProvider final : public IDateTimeProvider
{
public:
    explicit RealDateTimeProvider(const Engine::IClock& clock)
        : _clock(clock)
    {
    }

    Engine::DateTime Now() const override { return _clock.UtcNow().ToLocal(); }
    Engine::DateTime UtcNow() const override { return _clock.UtcNow(); }

private:
    const Engine::IClock& _clock;
};

} // namespace Vorsk::Core
