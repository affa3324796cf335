/*
 * Does the task work that needs no result type: it logs errors nobody took, refuses second
 * waiters, and destroys frames so that whoever waits for a scope's work resumes only once that
 * work is gone.
 */
#include "engine/base/Task.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <atomic>
#include <string>

namespace Engine
{

namespace
{
std::atomic<LogLevel> s_unobservedErrorLevel = LogLevel::Exception;
}

void SetUnobservedErrorLevel(LogLevel level)
{
    s_unobservedErrorLevel = level;
}

void ReportUnobserved(std::exception_ptr error)
{
    try
    {
        std::rethrow_exception(error);
    }
    catch (const ScopeEndedError& ending)
    {
        Log(LogLevel::Information, std::string("A task that nobody awaits ends: ") + ending.what());
    }
    catch (...)
    {
        Log(s_unobservedErrorLevel, "A task that nobody awaits failed: " + Describe(error));
    }
}

void Detail::RefuseSecondWaiter()
{
    throw InvalidOperationError("The task has a waiter already.");
}

void Detail::Frame::DestroyAndTell()
{
    // The waiter is lined up in a local, since destroy() frees this frame and no member may be
    // touched after it.
    Link told;
    LineUpParent(told);
    Handle.destroy();
    Tell(told);
}

void Detail::Frame::Tell(Link& told)
{
    // Starts from the head again each turn, since a resumed frame may destroy others in the line,
    // which then unlink themselves.
    while (told.IsLinked())
    {
        auto& waiting = static_cast<Frame&>(*told.Next());
        waiting.Unlink();
        if (waiting.HasLostAwaited)
            waiting.Resume();
    }
}

Task<> WhenAll(std::vector<Task<>> tasks)
{
    for (const Task<>& task : tasks)
        co_await task.WhenDone();
    for (Task<>& task : tasks)
        co_await std::move(task);
}

} // namespace Engine
