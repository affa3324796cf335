/*
 * Presses the play button late for a touch that came while input was locked. Until the homecoming
 * has begun, a touch under lock sets or clears the wish; under a later lock the wish is just kept.
 */
#include "world/EarlyPlay.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/QueuedEventPopups.h"
#include "world/yard/HomeScreenView.h"

#include <utility>

namespace Vorsk::World
{

void EarlyPlay::Tick()
{
    const bool hasCome = _homecoming.HasBegun();
    if (_input.IsAnythingLocked())
    {
        if (hasCome)
            return;
        // A later touch overwrites an earlier one, so touching elsewhere takes the wish back.
        for (const Engine::Touch& touch : _stage.Input.Touches())
            if (touch.Phase == Engine::TouchPhase::Began)
                _isWanted = _home.HasPlayButtonAt(touch.Position);
        return;
    }
    _isWanted = _isWanted && _home.IsFree() && !_lessons.Owner().IsActive();
    // The wish is cleared as it is used, and waits while the homecoming has not begun.
    if (hasCome && std::exchange(_isWanted, false))
        _home.PressPlayButton();
}

} // namespace Vorsk::World
