#pragma once

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "engine/base/Task.h"

#include <exception>
#include <utility>

namespace Vorsk
{

// Awaits a step whose failure must not stop those after it. When their owner ends, as when the player leaves
// home, none of them goes on.
template <class T>
Engine::Task<> Attempt(Engine::Task<T> step)
{
    try
    {
        co_await std::move(step);
    }
    catch (const Engine::ScopeEndedError&)
    {
        throw;
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
}

} // namespace Vorsk
