/*
 * Shrinks an object under a finger, springs it back and plays a click sound. OnCreate notes the
 * resting scale, which each later motion starts from or returns to.
 */
#include "ui/controls/PressMotion.h"

#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/Controls.h"

#include <utility>
#include <vector>

namespace Vorsk::Shared
{

void PressMotion::Inject(Engine::Scope& services)
{
    // With no audio service clicks stay silent; of several, the last one is used.
    const std::vector<Audio::IAudioService*> audio = services.All<Audio::IAudioService>();
    _audio = audio.empty() ? nullptr : audio.back();
}

// A clip may still let it grow when a finger comes.
void PressMotion::OnCreate()
{
    _rest = Owner().LocalScale;
}

void PressMotion::OnPointerDown(const Engine::PointerEvent&)
{
    const auto* button = Owner().Find<Engine::Button>();
    if (_isDown || (button && !button->IsInteractable)) // by another finger
        return;
    _hasGivenWay = true;
    // Ends a spring that is still on its way before the new motion starts. With a rest of 1 and a
    // Scale of 0.94 it then shrinks to 0.94.
    Engine::FinishTweens(Owner());
    _isDown = true;
    Engine::ScaleTo(Owner(), _rest * Scale, 0.08f);
}

void PressMotion::OnPointerUp(const Engine::PointerEvent&)
{
    if (!_isDown)
        return;
    _isDown = false;
    Engine::ScaleTo(Owner(), _rest, 0.16f).Ease(Engine::Ease::OutBack);
}

void PressMotion::OnClick(const Engine::PointerEvent&)
{
    // The exchange stands first, so the flag is cleared even where there is no sound.
    if (std::exchange(_hasGivenWay, false) && _audio)
        _audio->PlayEvent(Audio::AudioEvents::GenericClick);
}

// No finger is lifted from what has gone.
void PressMotion::OnDeactivate()
{
    if (!_isDown)
        return;
    _isDown = false;
    // The tween has to go first, or it could write over the scale set below.
    Engine::KillTweens(Owner());
    Owner().LocalScale = _rest;
}

} // namespace Vorsk::Shared
