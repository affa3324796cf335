#include "engine/base/Task.h"

#include "engine/base/Completion.h"
#include "engine/base/Log.h"
#include "engine/base/TaskScope.h"

#include <atomic>
#include <memory>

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
    Log(s_unobservedErrorLevel, "A task that nobody awaits failed: " + Describe(error));
}

Task<> WhenAll(std::vector<Task<>> tasks)
{
    for (const Task<>& task : tasks)
        co_await task.WhenDone();
    for (Task<>& task : tasks)
        co_await std::move(task);
}

Task<std::size_t> WhenAny(TaskScope& scope, std::vector<Task<>> tasks)
{
    // Shared, since the losers end after this wait.
    const auto first = std::make_shared<Completion<std::size_t>>();
    const auto run = [](Task<> task, std::shared_ptr<Completion<std::size_t>> end,
                        std::size_t index) -> Task<>
    {
        co_await task.WhenDone();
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

} // namespace Engine
