#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Errors.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Task.h"

#include <optional>
#include <utility>

namespace Engine
{

// The result of a task, or a TimeoutError when it takes longer; then the task is destroyed where it stands.
template <class T>
Task<T> WithTimeout(FrameClock& clock, FrameClock::Duration limit, Task<T> task)
{
    Task<T> work = std::move(task); // a local goes with the error, a parameter only with the frame
    Completion<> ended;
    const auto endWith = [](Task<T>& awaited, Completion<>& end) -> Task<>
    {
        co_await awaited.WhenDone();
        end.Complete();
    };
    const auto endAfter = [](FrameClock& time, FrameClock::Duration delay, Completion<>& end) -> Task<>
    {
        co_await time.DelayAsync(delay);
        end.Complete();
    };
    const Task<> finished = endWith(work, ended);
    const Task<> late = endAfter(clock, limit, ended);
    co_await ended;
    if (!work.IsDone())
        throw TimeoutError("The operation has timed out.");
    co_return co_await std::move(work);
}

// What a search has found, or nothing when it takes longer.
template <class T>
Task<std::optional<T>> FindInTime(FrameClock& clock, FrameClock::Duration limit,
                                  Task<std::optional<T>> search)
{
    try
    {
        co_return co_await WithTimeout(clock, limit, std::move(search));
    }
    catch (const TimeoutError&)
    {
        co_return std::nullopt;
    }
}

} // namespace Engine
