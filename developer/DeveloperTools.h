#pragma once

#include "developer/diagnostics/TaskBoard.h"
#include "engine/base/Container.h"
#include "engine/base/Event.h"

#include <filesystem>

namespace Engine
{
class ComponentRegistry;
class Object;
} // namespace Engine

namespace Vorsk::Console
{
class GameConsoleView;
}

namespace Vorsk::Shared
{
class Root;
}

namespace Vorsk::Developer
{

// What the game reads, and the developers' own pages besides.
std::filesystem::path ContentFolder();
void AddDeveloperPages(Engine::ComponentRegistry& components);

// Everything that the game has for its makers only: the console above all scenes, cheats in a level, the
// level list at home, keys for the game's speed, and a scene to listen to sounds in.
class DeveloperTools
{
public:
    // Of a game that hasn't opened its first scene yet, and lives longer than this.
    DeveloperTools(Shared::Root& root, Shared::Utils::TaskBoardSettings board,
                   Shared::Utils::TaskBoard::TakePicture takePicture);
    ~DeveloperTools();
    DeveloperTools(const DeveloperTools&) = delete;
    DeveloperTools& operator=(const DeveloperTools&) = delete;

    Console::GameConsoleView& Console() const;
    Engine::Scope& Services() { return _services; }

private:
    void Install(Engine::ContainerBuilder& builder);
    void AddToScenes();

    Shared::Root& _root;
    const Shared::Utils::TaskBoardSettings _board;
    const Shared::Utils::TaskBoard::TakePicture _takePicture;
    Engine::Object& _console;
    Engine::Scope _services;
    Engine::Connection _ticked;
};

} // namespace Vorsk::Developer
