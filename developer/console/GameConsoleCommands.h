#pragma once

#include "developer/console/GameConsole.h"

#include <array>
#include <string>

namespace Vorsk::Console
{

class GameConsoleView;

// What the console itself can do.
class GameConsoleCommands
{
public:
    GameConsoleCommands(GameConsole& console, GameConsoleView& view);

    // A line for each command.
    std::string List() const;

private:
    GameConsole& _console;
    std::array<GameConsole::Registration, 2> _commands;
};

} // namespace Vorsk::Console
