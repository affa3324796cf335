#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Log.h"

#include <deque>
#include <mutex>
#include <string>
#include <vector>

namespace Vorsk::Console
{

class GameConsoleView;

// Shows the platform's log in the console. Entries come from any thread, and are shown in the next frame.
class ConsoleLogger final : public Engine::ITickable
{
public:
    explicit ConsoleLogger(GameConsoleView& view)
        : _gameConsoleView(view)
    {
    }

    void Tick() override;

    // The last entries, a line each.
    std::string Text() const;

private:
    struct Entry
    {
        Engine::LogLevel Level;
        std::string Text;
        std::string Trace; // of an error
    };

    void Receive(Engine::LogLevel level, std::string_view text);
    void Show(const Entry& entry);

    GameConsoleView& _gameConsoleView;
    std::deque<std::string> _shown;
    std::mutex _mutex;
    std::vector<Entry> _received;
    Engine::LogSink _sink{[this](Engine::LogLevel level, std::string_view text) { Receive(level, text); }};
};

} // namespace Vorsk::Console
