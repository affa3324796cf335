/*
 * Writes log entries to the standard error stream and hands them to the registered receivers. An
 * entry is printed first, before the lock is taken, so it reaches the stream even when a receiver
 * logged it. One mutex guards both the list of receivers and the flag that stops such nested
 * entries from going round again.
 */
#include "engine/base/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <vector>

namespace Engine
{

namespace
{

struct Sinks
{
    // Recursive, since a receiver may create or destroy sinks.
    std::recursive_mutex Mutex;
    std::vector<const LogSink::Receiver*> Receivers;
    bool AreWriting = false;
};

Sinks& AllSinks()
{
    // Built on first use, so a sink with static lifetime can register early and still find the
    // list when it dies.
    static Sinks sinks;
    return sinks;
}

std::string_view Name(LogLevel level)
{
    // In the order of LogLevel: Error is 2 and gives "error".
    constexpr std::string_view names[] = {"information", "warning", "error", "exception"};
    return names[static_cast<std::size_t>(level)];
}

// One entry stays one line, whatever its text brings along.
void Print(LogLevel level, std::string_view text)
{
    std::string line(Name(level));
    line += ": ";
    for (const char character : text)
    {
        // Bytes of UTF-8 beyond ASCII may be negative as char and pass unchanged; a tab becomes a
        // space.
        if (character == '\n')
            line += "\\n";
        else
            line += character >= 0 && character < ' ' ? ' ' : character;
    }
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
}

} // namespace

void Log(LogLevel level, std::string_view text)
{
    Print(level, text);

    Sinks& sinks = AllSinks();
    const std::lock_guard lock(sinks.Mutex);
    // What a receiver logs itself would come back to it without end.
    if (sinks.AreWriting)
        return;
    sinks.AreWriting = true;
    // A copy, since a receiver that creates or destroys sinks changes the list during the loop.
    const auto receivers = sinks.Receivers;
    for (const LogSink::Receiver* receiver : receivers)
    {
        // Destroyed by an earlier receiver, so the pointer dangles.
        if (std::ranges::find(sinks.Receivers, receiver) == sinks.Receivers.end())
            continue;
        // An exception that escaped here would leave AreWriting set and silence the sinks for
        // good.
        try
        {
            (*receiver)(level, text);
        }
        catch (...)
        {
            Print(LogLevel::Exception, "In a log sink: " + Describe(std::current_exception()));
        }
    }
    sinks.AreWriting = false;
}

void Log(LogLevel level, std::exception_ptr error)
{
    Log(level, Describe(std::move(error)));
}

std::string Describe(std::exception_ptr error)
{
    try
    {
        std::rethrow_exception(std::move(error));
    }
    catch (const std::exception& exception)
    {
        return exception.what();
    }
    catch (...)
    {
        return "Unknown error";
    }
}

LogSink::LogSink(Receiver receiver)
    : _receiver(std::move(receiver))
{
    Sinks& sinks = AllSinks();
    const std::lock_guard lock(sinks.Mutex);
    sinks.Receivers.push_back(&_receiver);
}

LogSink::~LogSink()
{
    // Waits until a receiver running on another thread has returned.
    Sinks& sinks = AllSinks();
    const std::lock_guard lock(sinks.Mutex);
    std::erase(sinks.Receivers, &_receiver);
}

} // namespace Engine
