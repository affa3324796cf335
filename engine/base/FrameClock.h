#pragma once

#include "engine/base/Task.h"
#include "engine/base/Waiting.h"

#include <chrono>
#include <cstdint>
#include <functional>

namespace Engine
{

// The game's time: it moves once a frame, scaled by the time scale, and resumes those who wait for it in the
// order in which they began. The frame loop steps it; tests and bots step it by hand.
class FrameClock
{
public:
    using Duration = std::chrono::nanoseconds;

    // For times that data and formulas give as numbers.
    static Duration Seconds(float seconds)
    {
        return std::chrono::duration_cast<Duration>(std::chrono::duration<float>(seconds));
    }

    // 0 stops the game's time: delays wait, frames still pass.
    float TimeScale = 1;

    // The time moves, then those who wait go on. The frame loop does the two apart, since much happens in a
    // frame before the waits are due.
    void Step(Duration realTime)
    {
        Advance(realTime);
        ResumeWaiting();
    }
    void Advance(Duration realTime);
    void ResumeWaiting();

    Duration Now() const { return _now; }
    Duration Delta() const { return _delta; }
    float DeltaSeconds() const { return std::chrono::duration<float>(_delta).count(); }
    std::uint64_t Frame() const { return _frame; }

    // co_await clock.NextFrame(): costs no allocation, for loops that run every frame.
    auto NextFrame() { return Wait(*this); }

    Task<> FramesAsync(int count);
    // Even a delay of nothing ends with the next frame at the earliest.
    Task<> DelayAsync(Duration gameTime);
    // The condition is tested once a frame, from the next frame on.
    Task<> WaitUntilAsync(std::function<bool()> condition);

private:
    class Wait : Detail::Waiter
    {
    public:
        explicit Wait(FrameClock& clock)
            : _clock(clock)
        {
        }

        bool await_ready() const { return false; }
        void await_resume() const {}

        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle)
        {
            Waiting = &handle.promise();
            InsertBefore(_clock._waiters);
            Waiting->StopRunning();
        }

    private:
        FrameClock& _clock;
    };

    Duration _now{};
    Duration _delta{};
    std::uint64_t _frame = 0;
    Detail::Link _waiters;
};

} // namespace Engine
