/*
 * Each tick clears the change mark; one that finds none, with the busy time used up, raises
 * GridIdle.
 */
#include "switcher/simulation/GridIdleStateHandler.h"

namespace Vorsk::Switcher
{

void GridIdleStateHandler::Tick(FixedTime time)
{
    if (_wasChanged)
        _wasChanged = false;
    else if (!_isIdle && _idlePreventionTimer <= 0)
    {
        _isIdle = true;
        _gridIdle.Raise();
    }
    _idlePreventionTimer -= time.FixedDeltaTime;
}

} // namespace Vorsk::Switcher
