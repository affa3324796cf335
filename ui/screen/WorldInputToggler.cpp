/*
 * Keeps one bit for each lock and passes the result on to the event system and to the listeners of
 * the snapping event. Scoped actions call back into ToggleInput when they end, so the toggler must
 * outlive them.
 */
#include "ui/screen/WorldInputToggler.h"

#include "engine/stage/Stage.h"

namespace Vorsk::Shared
{

void WorldInputToggler::ToggleInput(StateLock state, bool value)
{
    _stateLock = value ? _stateLock & ~Bits(state) : _stateLock | Bits(state);
    // A lift that shares a bit is forgotten, so its scopes can't lock again when they end later.
    std::erase_if(_lifts, [state](const auto& lift) { return (Bits(lift.first) & Bits(state)) != 0; });
    // Locking is passed on each time, unlocking only when no bit is left.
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
    if (IsLocked(state))
    {
        ToggleInput(state, true);
        // Entered after ToggleInput, which erases the lifts of this state.
        _lifts[state] = std::make_shared<int>(0);
    }
    const std::shared_ptr<int> lift = _lifts[state];
    if (!lift)
        return DeferredAction(nullptr);
    ++*lift;
    return DeferredAction(
        [this, state, lift]
        {
            // Another pointer here means that the lock was toggled meanwhile.
            if (--*lift == 0 && _lifts[state] == lift)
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
