#pragma once

#include "engine/base/FrameMemory.h"
#include "engine/base/Waiting.h"

#include <coroutine>
#include <cstddef>
#include <exception>
#include <iterator>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

// Task<T> is a coroutine that starts at once, in its caller, and runs to its first unfinished wait. Awaiting
// a task that has finished goes on without a detour.
//
//     Task<int> CountAsync(FrameClock& clock)
//     {
//         co_await clock.DelayAsync(500ms);
//         co_return 3;
//     }
//
// A task belongs to whoever holds it: to the task that awaits it, or to the TaskScope in which it was
// started. When its owner goes, a suspended task is destroyed with its locals, and nothing is resumed. Tasks
// stay on the thread that started them.
namespace Engine
{

enum class LogLevel;

// An error of a task that nobody awaited goes to the log, at a level that the application chooses.
void ReportUnobserved(std::exception_ptr error);
void SetUnobservedErrorLevel(LogLevel level);

template <class T>
class Task;

namespace Detail
{

[[noreturn]] void RefuseSecondWaiter();

template <class T>
struct Outcome
{
    std::optional<T> Value;
    std::exception_ptr Error;
};

template <>
struct Outcome<void>
{
    std::exception_ptr Error;
};

template <class T>
struct Result : Outcome<T>
{
    template <class U>
    void return_value(U&& value)
    {
        this->Value.emplace(std::forward<U>(value));
    }
};

template <>
struct Result<void> : Outcome<void>
{
    void return_void() {}
};

struct FinalWait
{
    bool await_ready() noexcept { return false; }
    void await_resume() noexcept {}

    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> handle) noexcept
    {
        Promise& promise = handle.promise();
        promise.EndRun();
        // A flow that has lost its owner meanwhile ends here. Only the work of a scope still answers who
        // waits.
        const bool isOwner = promise.Abandoned == &promise;
        if (promise.Abandoned && !(isOwner && promise.IsOwnedByScope))
        {
            if (isOwner && promise.Error)
                ReportUnobserved(promise.Error);
            promise.Abandoned->DestroyAndTell();
            return std::noop_coroutine();
        }
        if (Frame* parent = std::exchange(promise.Parent, nullptr))
        {
            parent->Awaited = nullptr;
            parent->IsRunning = true;
            return parent->Handle;
        }
        if (promise.IsOwnedByScope)
        {
            if (promise.Error)
                ReportUnobserved(promise.Error);
            handle.destroy();
        }
        return std::noop_coroutine();
    }
};

template <class T>
struct Promise : Frame, Result<T>
{
    static void* operator new(std::size_t size) { return FrameMemory::Take(size); }
    static void operator delete(void* place, std::size_t size) { FrameMemory::Give(place, size); }

    Task<T> get_return_object();
    std::suspend_never initial_suspend() noexcept { return {}; }
    FinalWait final_suspend() noexcept { return {}; }
    void unhandled_exception() { this->Error = std::current_exception(); }
};

template <class T>
struct TaskWait
{
    std::coroutine_handle<Promise<T>> Awaited;
    Frame* Waiting = nullptr;

    ~TaskWait()
    {
        // Earlier waits of the same expression are destroyed after this one.
        if (Waiting && Waiting->Awaited)
            std::exchange(Waiting->Awaited, nullptr)->Parent = nullptr;
    }

    bool await_ready() const { return Awaited.done(); }

    template <class Awaiting>
    void await_suspend(std::coroutine_handle<Awaiting> handle)
    {
        if (Awaited.promise().Parent)
            RefuseSecondWaiter();
        Waiting = &handle.promise();
        Awaited.promise().Parent = Waiting;
        Waiting->Awaited = &Awaited.promise();
        Waiting->StopRunning();
    }
};

} // namespace Detail

template <class T = void>
class [[nodiscard]] Task
{
public:
    using promise_type = Detail::Promise<T>;

    Task(Task&& other) noexcept
        : _handle(std::exchange(other._handle, nullptr))
    {
    }

    Task& operator=(Task&& other) noexcept
    {
        std::swap(_handle, other._handle);
        return *this;
    }

    ~Task()
    {
        if (!_handle)
            return;
        if (_handle.done() && _handle.promise().Error)
            ReportUnobserved(_handle.promise().Error);
        _handle.promise().Abandon();
    }

    bool IsDone() const { return _handle.done(); }
    bool HasFailed() const { return IsDone() && _handle.promise().Error; }

    // The result, or the error raised again.
    auto operator co_await() &&
    {
        struct Wait : Detail::TaskWait<T>
        {
            T await_resume()
            {
                auto& promise = this->Awaited.promise();
                if (promise.Error)
                    std::rethrow_exception(std::exchange(promise.Error, nullptr));
                if constexpr (!std::is_void_v<T>)
                    return std::move(*promise.Value);
            }
        };
        return Wait{{_handle}};
    }

    // Waits for the end only; the result or error stays in the task. A task has one waiter at a time: a
    // second one gets an InvalidOperationError.
    auto WhenDone() const
    {
        struct Wait : Detail::TaskWait<T>
        {
            void await_resume() {}
        };
        return Wait{{_handle}};
    }

private:
    friend promise_type;
    friend class TaskScope;

    explicit Task(std::coroutine_handle<promise_type> handle)
        : _handle(handle)
    {
    }

    std::coroutine_handle<promise_type> _handle;
};

template <class T>
Task<T> Detail::Promise<T>::get_return_object()
{
    const auto handle = std::coroutine_handle<Promise>::from_promise(*this);
    Handle = handle;
    return Task<T>(handle);
}

// All results, in the order of the list. An error surfaces once all have finished.
//
//     const std::vector<int> counts = co_await WhenAll({CountAsync(clock), CountAsync(clock)});
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks)
{
    for (const Task<T>& task : tasks)
        co_await task.WhenDone();
    std::vector<T> results;
    results.reserve(tasks.size());
    for (Task<T>& task : tasks)
        results.push_back(co_await std::move(task));
    co_return results;
}

Task<> WhenAll(std::vector<Task<>> tasks);

template <class T, std::size_t count>
auto WhenAll(Task<T> (&&tasks)[count])
{
    return WhenAll(std::vector<Task<T>>(std::move_iterator(tasks), std::move_iterator(tasks + count)));
}

} // namespace Engine
