/*
 * Shows a switch as on or off, at once with SetState or sliding with AnimateState, which builds on
 * it.
 */
#include "ui/controls/SettingsContainerView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"

namespace Vorsk::Shared
{

namespace
{

constexpr float PlaceOfKnob(bool val)
{
    return val ? 53.0f : -63.0f;
}

} // namespace

void SettingsContainerView::AnimateState(bool val)
{
    constexpr float seconds = 0.35f;
    // Jumps to the opposite state first, which also kills older tweens. For true, the knob starts
    // at -63 and slides to 53 while the alphas cross over.
    SetState(!val);
    Engine::TweenValue(*off, off->Alpha, val ? 0.0f : 1.0f, seconds);
    Engine::TweenValue(*on, on->Alpha, val ? 1.0f : 0.0f, seconds);
    Engine::MoveXTo(toggles->Owner(), PlaceOfKnob(val), seconds);
}

void SettingsContainerView::SetState(bool val)
{
    Engine::Tweens& tweens = Engine::Tweens::Of(*this);
    for (Engine::Referable* moved :
         {static_cast<Engine::Referable*>(off.Get()), static_cast<Engine::Referable*>(on.Get()),
          static_cast<Engine::Referable*>(&toggles->Owner())})
        tweens.Kill(*moved);
    off->Alpha = val ? 0 : 1;
    on->Alpha = val ? 1 : 0;
    toggles->Owner().LocalPosition = {PlaceOfKnob(val), 0, 0};
}

} // namespace Vorsk::Shared
