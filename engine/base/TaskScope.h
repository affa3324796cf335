#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Task.h"

#include <cstddef>
#include <iterator>
#include <utility>
#include <vector>

namespace Engine
{

// Owns the tasks of a level, a view, a scene, a scope of services or the application. When the scope ends,
// its suspended tasks are destroyed, the newest first, and none of them is resumed. Make it the last member
// of its owner, so that its tasks go before what they refer to.
//
// An operation that others await, but that works on its owner, belongs to the owner's scope. Then it ends
// neither with who awaits it, nor does it run on without its owner:
//
//     Task<> HideAsync() { return _tasks.Run(PlayHideAsync()); }
class TaskScope
{
public:
    TaskScope()
    {
        if (s_hasEndedEarly)
            ForgetEarlyEnd();
    }
    ~TaskScope()
    {
        End();
        if (Detail::FirstRuns > 0)
            RememberEarlyEnd();
    }
    TaskScope(const TaskScope&) = delete;
    TaskScope& operator=(const TaskScope&) = delete;

    // Lets a task run on by itself. Its error is logged and ends only this task.
    template <class T>
    void Start(Task<T> task)
    {
        if (!task.IsDone())
            Adopt(task);
    }

    // Lets a task run on by itself and answers its result or error. If the scope ends first, who awaits the
    // answer gets a ScopeEndedError, after all tasks of the scope have been destroyed. Work that ends its own
    // scope and finishes without a further wait still answers its result.
    template <class T>
    Task<T> Run(Task<T> task)
    {
        if (task.IsDone())
            co_return co_await std::move(task);
        const auto work = Adopt(task);
        if (!work)
            throw ScopeEndedError();
        co_return co_await AwaitAsync<T>(work);
    }

    void End();

    bool IsEmpty() const { return !_tasks.IsLinked(); }

private:
    template <class T>
    using Work = std::coroutine_handle<Detail::Promise<T>>;

    // Nothing when the task has destroyed this scope before its first wait; then the task ends there.
    template <class T>
    Work<T> Adopt(Task<T>& task)
    {
        if (s_hasEndedEarly && HasEndedEarly())
        {
            const Task<T> ends = std::move(task);
            return nullptr;
        }
        auto& promise = task._handle.promise();
        if (promise.Parent)
            Detail::RefuseSecondWaiter();
        promise.IsOwnedByScope = true;
        promise.InsertBefore(_tasks);
        return std::exchange(task._handle, nullptr);
    }

    // A call of its own within Run, since End lines up the frames that wait, and a frame can stand in one
    // line only: that of Run may itself belong to a scope.
    template <class T>
    static Task<T> AwaitAsync(Work<T> work)
    {
        struct Wait : Detail::TaskWait<T>
        {
            Task<T> await_resume()
            {
                if (this->Waiting->HasLostAwaited)
                    throw ScopeEndedError();
                auto& promise = this->Awaited.promise();
                promise.Unlink();
                promise.IsOwnedByScope = false;
                return Task<T>(this->Awaited);
            }
        };
        Task<T> finished = co_await Wait{{work}};
        co_return co_await std::move(finished);
    }

    // In `scope.Start(FlowAsync())` the flow runs first, and may destroy the scope before Start is called.
    // The scopes that ended so are remembered until then.
    bool HasEndedEarly() const;
    void RememberEarlyEnd() const;
    void ForgetEarlyEnd() const;
    static inline constinit thread_local bool s_hasEndedEarly = false;

    Detail::Link _tasks;
};

// The index of the first task to finish, whose error is raised here. The others run on in the scope.
Task<std::size_t> WhenAny(TaskScope& scope, std::vector<Task<>> tasks);

template <std::size_t count>
Task<std::size_t> WhenAny(TaskScope& scope, Task<> (&&tasks)[count])
{
    return WhenAny(scope, std::vector<Task<>>(std::move_iterator(tasks), std::move_iterator(tasks + count)));
}

} // namespace Engine
