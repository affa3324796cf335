#pragma once

#include "developer/console/GameConsole.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <array>
#include <string>

namespace Engine
{
class IApplication;
class IDevice;
class Stage;
} // namespace Engine

namespace Vorsk::Console
{
class ConsoleLogger;
class GameConsoleView;
} // namespace Vorsk::Console

namespace Vorsk::Shared
{

class SceneLoader;

namespace Utils
{
class TaskBoard;
}

// What the console can do in every scene.
class SharedConsoleCommands
{
public:
    struct Parties
    {
        Console::GameConsole& Console;
        Console::GameConsoleView& View;
        const Console::ConsoleLogger& Log;
        Utils::TaskBoard& Board;
        SceneLoader& Scenes;
        Engine::Stage& Stage;
        const Engine::IApplication& Application;
        const Engine::IDevice& Device;
    };

    explicit SharedConsoleCommands(const Parties& parties);

    // A card with the device, the log and a picture of the screen.
    void ReportBug();

private:
    std::string DeviceReport() const;
    std::string Subscriptions(bool withControls) const;
    Engine::Task<> ReportBugAsync();

    const Parties _with;
    std::array<Console::GameConsole::Registration, 4> _commands;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
