#pragma once

#include "engine/base/Log.h"

#include <exception>
#include <string_view>
#include <utility>

// What the game itself writes to the platform log.
namespace Vorsk::Debug
{

inline void Log(std::string_view message)
{
    Engine::Log(Engine::LogLevel::Information, message);
}
inline void LogWarning(std::string_view message)
{
    Engine::Log(Engine::LogLevel::Warning, message);
}
inline void LogError(std::string_view message)
{
    Engine::Log(Engine::LogLevel::Error, message);
}
inline void LogException(std::exception_ptr error)
{
    Engine::Log(Engine::LogLevel::Exception, std::move(error));
}

} // namespace Vorsk::Debug
