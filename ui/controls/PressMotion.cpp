#include "ui/controls/PressMotion.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Controls.h"

namespace Vorsk::Shared
{

void PressMotion::OnPointerDown(const Engine::PointerEvent&)
{
    const auto* button = Owner().Find<Engine::Button>();
    if (_isDown || (button && !button->IsInteractable)) // by another finger
        return;
    Engine::FinishTweens(Owner());
    _isDown = true;
    _rest = Owner().LocalScale;
    Engine::ScaleTo(Owner(), _rest * Scale, 0.08f);
}

void PressMotion::OnPointerUp(const Engine::PointerEvent&)
{
    if (!_isDown)
        return;
    _isDown = false;
    Engine::ScaleTo(Owner(), _rest, 0.16f).Ease(Engine::Ease::OutBack);
}

// No finger is lifted from what has gone.
void PressMotion::OnDeactivate()
{
    if (!_isDown)
        return;
    _isDown = false;
    Engine::KillTweens(Owner());
    Owner().LocalScale = _rest;
}

} // namespace Vorsk::Shared
