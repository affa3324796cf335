#pragma once

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "engine/base/Task.h"

#include <exception>
#include <utility>

namespace Vorsk::World
{

// Awaits a step whose failure must not stop those after it. When the player leaves home, it ends them all.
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

} // namespace Vorsk::World
