#pragma once

#include "engine/base/Completion.h"
#include "engine/base/TaskScope.h"

#include <memory>
#include <optional>
#include <utility>

namespace Engine
{

// Waits for a task, but no longer than until the token is done, as when the player skips a show. The task
// itself goes on in the scope. Answers whether it has ended before the token.
inline Task<bool> WithToken(TaskScope& scope, Task<> task, Completion<>& token)
{
    if (token.IsDone())
    {
        scope.Start(std::move(task));
        co_return false;
    }
    const auto waitFor = [](Completion<>& end) -> Task<> { co_await end; };
    co_return co_await WhenAny(scope, {std::move(task), waitFor(token)}) == 0;
}

// Answers the task's result, or nothing when the token comes first.
template <class T>
Task<std::optional<T>> WithToken(TaskScope& scope, Task<T> task, Completion<>& token)
{
    const auto result = std::make_shared<std::optional<T>>();
    const auto keep = [](Task<T> work, std::shared_ptr<std::optional<T>> kept) -> Task<>
    { kept->emplace(co_await std::move(work)); };
    if (co_await WithToken(scope, keep(std::move(task), result), token))
        co_return std::move(*result);
    co_return std::nullopt;
}

} // namespace Engine
