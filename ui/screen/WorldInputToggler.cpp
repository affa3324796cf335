#include "ui/screen/WorldInputToggler.h"

#include "engine/stage/Stage.h"

namespace Vorsk::Shared
{

void WorldInputToggler::ToggleInput(StateLock state, bool value)
{
    _stateLock = value ? _stateLock & ~Bits(state) : _stateLock | Bits(state);
    _lifted &= ~Bits(state);
    if (value && _stateLock != 0)
        return;
    ToggleWorldInput(value);
    ToggleSnappingInput(value);
}

DeferredAction WorldInputToggler::DisableInput(StateLock state)
{
    ToggleInput(state, false);
    return DeferredAction([this, state] { ToggleInput(state, true); });
}

DeferredAction WorldInputToggler::EnableInput(StateLock state)
{
    if (!IsLocked(state))
        return DeferredAction(nullptr);
    ToggleInput(state, true);
    _lifted |= Bits(state);
    return DeferredAction(
        [this, state]
        {
            if ((_lifted & Bits(state)) != 0)
                ToggleInput(state, false);
        });
}

void WorldInputToggler::ToggleWorldInput(bool state)
{
    if (!_eventSystem)
        _eventSystem = _stage.Root().FindInTree<Engine::EventSystem>();
    if (_eventSystem)
        _eventSystem->SetEnabled(state);
}

} // namespace Vorsk::Shared
