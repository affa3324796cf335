#pragma once

#include "engine/base/Task.h"

#include <optional>
#include <utility>

namespace Engine
{

// What a task that has ended answers.
template <class T>
T ResultOf(Task<T> ended)
{
    std::optional<T> result;
    const auto take = [](Task<T> from, std::optional<T>& to) -> Task<> { to = co_await std::move(from); };
    const Task<> taking = take(std::move(ended), result);
    return std::move(result).value();
}

} // namespace Engine
