#pragma once

#include "engine/base/Clock.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <variant>

namespace Vorsk::Core
{

// The game's one stopwatch for what the player waits for: its start, and the way into each level.
class MeasureTime
{
public:
    using Subject = std::variant<std::string, std::int32_t>; // or the number of a level

    // Runs from the beginning.
    MeasureTime(const Engine::IClock& clock, Subject context)
        : _clock(clock)
    {
        Start(std::move(context));
    }

    // With every measurement, in milliseconds.
    std::function<void(float)> TimeMeasured;

    // Does nothing while it runs.
    void Start(Subject context)
    {
        if (_startTime)
            return;
        _context = std::move(context);
        _startTime = _clock.Monotonic();
    }

    // In milliseconds; 0 when it doesn't run.
    std::int64_t Stop()
    {
        if (!_startTime)
            return 0;
        const std::chrono::duration<double, std::milli> passed =
            _clock.Monotonic() - *std::exchange(_startTime, std::nullopt);
        _lastDuration = std::llrint(passed.count());
        if (TimeMeasured)
            TimeMeasured(static_cast<float>(_lastDuration));
        return _lastDuration;
    }

    void Reset()
    {
        _startTime.reset();
        _context.reset();
        TimeMeasured = nullptr;
        _lastDuration = 0;
    }

    // What passes while the player reads isn't the game's time.
    void LeaveOut(std::chrono::nanoseconds span)
    {
        if (_startTime)
            *_startTime += span;
    }

    // What is measured, or was last.
    const std::optional<Subject>& Context() const { return _context; }
    std::int64_t LastDuration() const { return _lastDuration; }

private:
    const Engine::IClock& _clock;
    std::optional<std::chrono::nanoseconds> _startTime;
    std::optional<Subject> _context;
    std::int64_t _lastDuration = 0;
};

} // namespace Vorsk::Core
