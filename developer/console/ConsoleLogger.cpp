/*
 * Carries log entries from the threads that write them to the console view. Receive only queues an
 * entry under the mutex; Tick takes the whole queue and shows it in order. The shown lines are
 * also kept for Text(), without the mutex, so Text() belongs on the thread that ticks.
 */
#include "developer/console/ConsoleLogger.h"

#include "developer/console/GameConsoleView.h"
#include "engine/base/StackTrace.h"

#include <utility>

namespace Vorsk::Console
{

namespace
{

constexpr std::size_t keptLines = 1000;
constexpr Engine::Color yellow{1, 0.92156863f, 0.015686275f, 1};
constexpr Engine::Color red{1, 0.35f, 0.35f, 1}; // pure red is hard to read on the dark ground

} // namespace

void ConsoleLogger::Receive(Engine::LogLevel level, std::string_view text)
{
    // The trace has to be taken here, while the caller that logged the error is still on the
    // stack. It is done before locking, to hold the mutex briefly.
    Entry entry{level, std::string(text), level >= Engine::LogLevel::Error ? Engine::StackTrace() : ""};
    const std::lock_guard lock(_mutex);
    _received.push_back(std::move(entry));
}

void ConsoleLogger::Tick()
{
    std::vector<Entry> received;
    {
        const std::lock_guard lock(_mutex);
        // Swapping empties the queue in one step. Entries are shown after the lock is released, so
        // anything logged meanwhile can be queued for the next Tick.
        received.swap(_received);
    }
    for (const Entry& entry : received)
        Show(entry);
}

void ConsoleLogger::Show(const Entry& entry)
{
    _shown.push_back(entry.Text);
    // The 1001st line pushes out the oldest.
    if (_shown.size() > keptLines)
        _shown.pop_front();
    switch (entry.Level)
    {
    case Engine::LogLevel::Information:
        return _gameConsoleView.AddEntry(entry.Text, Engine::White);
    case Engine::LogLevel::Warning:
        return _gameConsoleView.AddEntry(entry.Text, yellow);
    case Engine::LogLevel::Error:
    case Engine::LogLevel::Exception:
        return _gameConsoleView.AddFoldableEntry(entry.Text, entry.Trace, red);
    }
}

std::string ConsoleLogger::Text() const
{
    std::string text;
    for (const std::string& line : _shown)
        text += line + "\n";
    return text;
}

} // namespace Vorsk::Console
