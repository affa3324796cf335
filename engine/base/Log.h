#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The platform log. Any thread may write; sinks are called one at a time, on the writing thread.
namespace Engine
{

enum class LogLevel
{
    Information,
    Warning,
    Error,
    Exception
};

void Log(LogLevel level, std::string_view text);
void Log(LogLevel level, std::exception_ptr error);

// The text of an error, for a log line or a reply.
std::string Describe(std::exception_ptr error);

// Receives every entry from now on until it dies. The standard error stream always gets them too.
class LogSink
{
public:
    using Receiver = std::function<void(LogLevel, std::string_view)>;

    explicit LogSink(Receiver receiver);
    ~LogSink();
    LogSink(const LogSink&) = delete;
    LogSink& operator=(const LogSink&) = delete;

private:
    Receiver _receiver;
};

} // namespace Engine
