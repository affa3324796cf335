/*
 * Ends the tasks of a scope and races tasks for WhenAny. A scope destroyed during a task's first
 * run is noted by its address, so that a pending Start or Run ends its task instead of touching
 * the dead scope. In a race each task gets a runner started in the scope, and the first to finish
 * settles a shared Completion.
 */
#include "engine/base/TaskScope.h"

#include "engine/base/Completion.h"

#include <memory>
#include <unordered_set>

namespace Engine
{

namespace
{

thread_local std::unordered_set<const TaskScope*> t_endedEarly;

Task<std::size_t> RaceAsync(TaskScope& scope, std::vector<Task<>> tasks)
{
    // Shared, since the losers end after this wait.
    const auto first = std::make_shared<Completion<std::size_t>>();
    const auto run = [](Task<> task, std::shared_ptr<Completion<std::size_t>> end,
                        std::size_t index) -> Task<>
    {
        co_await task.WhenDone();
        // A loser's error stays in its task, whose destructor logs it.
        if (end->IsDone())
            co_return;
        try
        {
            co_await std::move(task);
        }
        catch (...)
        {
            end->Fail(std::current_exception());
        }
        end->Complete(index);
    };
    for (std::size_t index = 0; index < tasks.size(); ++index)
        scope.Start(run(std::move(tasks[index]), first, index));
    co_return co_await *first;
}

} // namespace

void TaskScope::End()
{
    Detail::Link told;
    while (_tasks.IsLinked())
    {
        auto& newest = static_cast<Detail::Frame&>(*_tasks.Previous());
        // Unlinked first, since a frame whose code is running outlives Abandon and would keep this
        // loop going.
        newest.Unlink();
        newest.LineUpParent(told);
        newest.Abandon();
    }
    Detail::Frame::Tell(told);
}

bool TaskScope::HasEndedEarly() const
{
    const bool hasEnded = t_endedEarly.contains(this);
    // Without a first run under way, no call on a dead scope can be pending.
    if (Detail::FirstRuns == 0)
    {
        t_endedEarly.clear();
        s_hasEndedEarly = false;
    }
    return hasEnded;
}

void TaskScope::RememberEarlyEnd() const
{
    t_endedEarly.insert(this);
    s_hasEndedEarly = true;
}

void TaskScope::ForgetEarlyEnd() const
{
    // A new scope may stand at a remembered address.
    t_endedEarly.erase(this);
    s_hasEndedEarly = !t_endedEarly.empty();
}

Task<std::size_t> WhenAny(TaskScope& scope, std::vector<Task<>> tasks)
{
    return scope.Run(RaceAsync(scope, std::move(tasks)));
}

} // namespace Engine
