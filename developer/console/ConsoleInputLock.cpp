#include "developer/console/ConsoleInputLock.h"

#include "developer/console/GameConsoleView.h"
#include "game/SwitcherGameController.h"
#include "game/session/SessionState.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Console
{

// A level that ends under the console keeps its board locked. It may go on later, with moves that are bought.
void ConsoleInputLock::Tick()
{
    if (_view.IsShown() == _isShown || !_level.Get<Game::SessionState>().IsPlayed())
        return;
    _isShown = _view.IsShown();
    bool& isLocked = _level.Get<Game::SwitcherGameController>().Simulation().Input().InputLocked;
    if (_isShown)
        _hasLocked = !std::exchange(isLocked, true);
    else if (std::exchange(_hasLocked, false))
        isLocked = false;
}

} // namespace Vorsk::Console
