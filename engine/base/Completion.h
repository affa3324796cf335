#pragma once

#include "engine/base/Task.h"
#include "engine/base/Waiting.h"

#include <exception>
#include <optional>
#include <type_traits>
#include <utility>

namespace Engine
{

// Something that happens once and that tasks wait for: an answer, an arrival, a choice. Completing it resumes
// the waiters inside the call, in the order in which they began to wait. Whatever comes after the first
// completion is ignored. Waiters of a completion that is destroyed are never resumed.
//
// A value that can't be copied goes to the one who waits for it; a second one gets an InvalidOperationError.
template <class T = void>
class Completion
{
    static constexpr bool IsShared = std::is_void_v<T> || std::is_copy_constructible_v<T>;

public:
    Completion() = default;

    Completion(Completion&& other) noexcept
        : _outcome(std::move(other._outcome))
    {
        _waiters.TakeAll(other._waiters);
    }

    Completion& operator=(Completion&& other) noexcept
    {
        if (this == &other)
            return *this;
        _outcome = std::move(other._outcome);
        Detail::Link deserted;
        deserted.TakeAll(_waiters);
        _waiters.TakeAll(other._waiters);
        return *this;
    }

    ~Completion() = default;

    bool IsDone() const { return _outcome.has_value(); }
    bool HasFailed() const { return _outcome && _outcome->Error; }

    // Answers false when it had ended before.
    template <class... Given>
    requires(std::is_void_v<T> ? sizeof...(Given) == 0
                               : sizeof...(Given) == 1) bool Complete(Given&&... value)
    {
        if (_outcome)
            return false;
        _outcome.emplace();
        if constexpr (!std::is_void_v<T>)
            _outcome->Value.emplace(std::forward<Given>(value)...);
        ResumeWaiters();
        return true;
    }

    bool Fail(std::exception_ptr error)
    {
        if (_outcome)
            return false;
        _outcome.emplace();
        _outcome->Error = std::move(error);
        ResumeWaiters();
        return true;
    }

    template <class Error>
    bool Fail(Error error)
    {
        return Fail(std::make_exception_ptr(std::move(error)));
    }

    auto operator co_await() { return Wait(*this); }

private:
    class Wait : Detail::Waiter
    {
    public:
        explicit Wait(Completion& completion)
            : _completion(completion)
        {
        }

        bool await_ready() const { return _completion.IsDone(); }

        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle)
        {
            if (!IsShared && _completion._waiters.IsLinked())
                Detail::RefuseSecondWaiter();
            Waiting = &handle.promise();
            InsertBefore(_completion._waiters);
            Waiting->StopRunning();
        }

        T await_resume() const
        {
            auto& outcome = Outcome ? *static_cast<Detail::Outcome<T>*>(Outcome) : *_completion._outcome;
            if (outcome.Error)
                std::rethrow_exception(outcome.Error);
            if constexpr (!IsShared)
            {
                if (!outcome.Value)
                    Detail::RefuseSecondWaiter();
                return *std::exchange(outcome.Value, std::nullopt);
            }
            else if constexpr (!std::is_void_v<T>)
                return *outcome.Value;
        }

    private:
        Completion& _completion;
    };

    void ResumeWaiters()
    {
        if (!_waiters.IsLinked())
            return;
        if constexpr (IsShared)
        {
            // A copy, since the first waiter may destroy this completion before the second one reads its
            // outcome.
            Detail::Outcome<T> outcome = *_outcome;
            Detail::ResumeAll(_waiters, &outcome);
        }
        else
            Detail::ResumeAll(_waiters, &*_outcome);
    }

    std::optional<Detail::Outcome<T>> _outcome;
    Detail::Link _waiters;
};

} // namespace Engine
