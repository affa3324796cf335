#include "developer/console/ConsoleInputLock.h"

#include "developer/console/GameConsoleView.h"
#include "game/SwitcherGameController.h"
#include "game/session/SessionState.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Console
{

void ConsoleInputLock::Start()
{
    _toggled = _view.OnToggled().Connect([this] { OnToggled(); });
}

void ConsoleInputLock::OnToggled()
{
    if (!_level.Get<Game::SessionState>().IsPlayed())
        return;
    bool& isLocked = _level.Get<Game::SwitcherGameController>().Simulation().Input().InputLocked;
    if (_view.IsShown())
        _hasLocked = !std::exchange(isLocked, true);
    else if (std::exchange(_hasLocked, false))
        isLocked = false;
}

} // namespace Vorsk::Console
