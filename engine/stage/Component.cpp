/*
 * Stage and clock are reached through the owner, which must be set by then; SetEnabled also works
 * without one.
 */
#include "engine/stage/Component.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

namespace Engine
{

Engine::Stage& Component::Stage() const
{
    return _owner->Stage();
}

FrameClock& Component::Clock() const
{
    return Stage().Clock;
}

void Component::SetEnabled(bool enabled)
{
    _isEnabled = enabled;
    if (_owner)
        _owner->UpdateActivity();
}

} // namespace Engine
