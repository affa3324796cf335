/*
 * Registers the two commands that the console offers by itself, one that lists the registered
 * commands and one that empties the log, and keeps both registrations.
 */
#include "developer/console/GameConsoleCommands.h"

#include "developer/console/GameConsoleView.h"

namespace Vorsk::Console
{

GameConsoleCommands::GameConsoleCommands(GameConsole& console, GameConsoleView& view)
    : _console(console)
    , _commands{console.RegisterCommand("List", {"List console commands"}, [this] { return List(); }),
                console.RegisterCommand("Clear", {"Clear console"}, [&view] { view.Clear(); })}
{
}

std::string GameConsoleCommands::List() const
{
    std::string list;
    for (const auto& command : _console.GetCommands())
    {
        // The break goes between two lines, so the text ends without one.
        if (!list.empty())
            list += "\r\n";
        list += command->Name;
        if (!command->Description.empty())
            list += " - " + command->Description;
    }
    return list;
}

} // namespace Vorsk::Console
