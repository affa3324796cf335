#pragma once

#include "engine/base/Container.h"
#include "engine/base/EntryPoints.h"

namespace Vorsk::Console
{
class GameConsoleView;
}

namespace Vorsk::Console
{

// Nothing is played while the console is open over a level.
class ConsoleInputLock final : public Engine::ITickable
{
public:
    // The level's services: its board is built later than this.
    ConsoleInputLock(GameConsoleView& view, Engine::Scope& level)
        : _view(view)
        , _level(level)
    {
    }

    void Tick() override;

private:
    GameConsoleView& _view;
    Engine::Scope& _level;
    bool _isShown = false;
    bool _hasLocked = false; // others lock the board too
};

} // namespace Vorsk::Console
