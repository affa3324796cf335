#pragma once

#include "engine/base/Task.h"

#include <vector>

namespace Engine
{

// Owns the tasks that nobody awaits: those of a level, a scene, a scope of services or the application. When
// the scope ends, its suspended tasks are destroyed, the newest first, and nothing is resumed. Make it the
// last member of its owner, so that its tasks go before what they refer to.
class TaskScope
{
public:
    TaskScope() = default;
    ~TaskScope() { End(); }
    TaskScope(const TaskScope&) = delete;
    TaskScope& operator=(const TaskScope&) = delete;

    // Lets a task run on by itself. Its error is logged and ends only this task.
    template <class T>
    void Start(Task<T> task)
    {
        if (task.IsDone())
            return;
        auto& promise = task._handle.promise();
        promise.IsOwnedByScope = true;
        promise.InsertBefore(_tasks);
        task._handle = nullptr;
    }

    void End()
    {
        while (_tasks.IsLinked())
        {
            auto& newest = static_cast<Detail::Frame&>(*_tasks.Previous());
            newest.Unlink();
            newest.Abandon();
        }
    }

    bool IsEmpty() const { return !_tasks.IsLinked(); }

private:
    Detail::Link _tasks;
};

// The index of the first task to finish, whose error is raised here. The others run on in the scope.
Task<std::size_t> WhenAny(TaskScope& scope, std::vector<Task<>> tasks);

} // namespace Engine
