/*
 * Lets a touch triple the speed of the stage clock while at least one show allows it. Allow counts
 * shows up, and the action it returns counts them down through End. The last one drops the
 * handlers and restores the usual speed.
 */
#include "ui/screen/FastForward.h"

#include "engine/stage/Stage.h"
#include "ui/screen/GlobalInputHandler.h"

namespace Vorsk::Shared
{

namespace
{

constexpr float hurry = 3;

} // namespace

DeferredAction FastForward::Allow()
{
    if (_shows++ == 0)
    {
        // Read for the first show alone: an overlapping one could find the clock already at 3, and
        // the next touch would make it 9.
        _usual = _stage.Clock.TimeScale;
        _connections = {_touches.OnPointerDown.Connect([this](Engine::Vec3f)
                                                       { _stage.Clock.TimeScale = hurry * _usual; }),
                        _input.SnappingInputToggled.Connect(
                            [this](bool isOn)
                            {
                                if (isOn)
                                    _stage.Clock.TimeScale = _usual;
                            })};
    }
    return DeferredAction([this] { End(); });
}

void FastForward::End()
{
    if (--_shows > 0)
        return;
    _connections = {};
    _stage.Clock.TimeScale = _usual;
}

} // namespace Vorsk::Shared
