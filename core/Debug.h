#pragma once

#include "engine/base/FillIn.h"
#include "engine/base/Log.h"

#include <exception>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What the game itself writes to the platform log. The context names the object that a message concerns.
namespace Vorsk::Debug
{

namespace Detail
{

inline void Write(Engine::LogLevel level, std::string_view message, std::string_view context)
{
    if (context.empty())
        Engine::Log(level, message);
    else
        Engine::Log(level, std::string(message) + " (" + std::string(context) + ")");
}

} // namespace Detail

inline void Log(std::string_view message, std::string_view context = {})
{
    Detail::Write(Engine::LogLevel::Information, message, context);
}
inline void LogWarning(std::string_view message, std::string_view context = {})
{
    Detail::Write(Engine::LogLevel::Warning, message, context);
}
inline void LogError(std::string_view message, std::string_view context = {})
{
    Detail::Write(Engine::LogLevel::Error, message, context);
}

// The arguments go in for {0}, {1} and so on.
inline void LogFormat(std::string_view format, const std::vector<std::string>& arguments)
{
    Log(Engine::FillIn(format, arguments));
}
inline void LogErrorFormat(std::string_view format, const std::vector<std::string>& arguments)
{
    LogError(Engine::FillIn(format, arguments));
}
inline void LogException(std::exception_ptr error)
{
    Engine::Log(Engine::LogLevel::Exception, std::move(error));
}

// The trail of a crash report, and traces of the offers. Only errors are written.
inline void ErrorWithBreadcrumb(std::string_view message, std::string_view context = {})
{
    LogError(message, context);
}
inline void WarningWithBreadcrumb(std::string_view, std::string_view = {}) {}
inline void LogWithBreadcrumb(std::string_view, std::string_view = {}) {}
inline void LogBreadcrumb(std::string_view) {}
inline void LogAssertion(std::string_view) {}
inline void OfferLog(std::string_view) {}

} // namespace Vorsk::Debug
