/*
 * Moves a popup in and out with fades and scaling, and switches its touches on and off along the
 * way. _isShown flips at once, while the owner stays active until the last tween of Hide
 * completes, so Show can catch a popup that is still leaving and bring it back from where it is.
 */
#include "ui/popups/Popup.h"

#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "engine/stage/interface/EventSystem.h"

namespace Vorsk::Shared
{

namespace
{

constexpr float smallScale = 0.8f;
constexpr float secondsBetweenParts = 0.04f;
constexpr float secondsToGo = 0.18f;
constexpr float secondsToLook = 0.7f;

// An earlier fade would outlast a shorter one.
Engine::Tween Fade(Engine::CanvasGroup& group, float alpha, float seconds)
{
    Engine::Tweens::Of(group).Kill(group);
    return Engine::TweenValue(group, group.Alpha, alpha, seconds);
}

// A finger that rests on what lies beneath doesn't mean it any more.
void DropPresses(Engine::Stage& stage)
{
    auto* touches = stage.Root().FindInTree<Engine::EventSystem>();
    if (!touches || !touches->IsEnabled())
        return;
    touches->SetEnabled(false);
    touches->SetEnabled(true);
}

} // namespace

void Popup::Show()
{
    if (_isShown)
        return;
    _isShown = true;
    DropPresses(Stage());
    Engine::Object& window = Window->Owner();
    // Otherwise the end of an unfinished Hide would deactivate the popup that has just been shown.
    Engine::KillTweens(window);
    const bool isBack = Owner().IsActiveSelf(); // before it had gone
    if (!isBack)
    {
        Dimmer->Alpha = Window->Alpha = 0;
        window.LocalScale = {smallScale, smallScale, 1};
    }
    Owner().SetActive(true);

    Fade(*Dimmer, 1, 0.2f);
    Dimmer->TakesTouches = true;
    Fade(*Window, 1, 0.12f);
    // The second tap of a hasty finger was meant for what was there before.
    Window->TakesTouches = false;
    Engine::ScaleTo(window, 1, 0.28f)
        .Ease(Engine::Ease::OutBack)
        .OnComplete([this] { Window->TakesTouches = true; });
    if (isBack)
        return;
    float delay = 0;
    for (const auto& part : Content->Children())
    {
        // An unfinished scaling has to reach its end before the size is read, or a part caught at
        // 0.9 would keep that as its full size.
        Engine::FinishTweens(*part);
        const Engine::Vec3f size = part->LocalScale;
        part->LocalScale = size * smallScale;
        Engine::ScaleTo(*part, size, 0.24f).After(delay += secondsBetweenParts).Ease(Engine::Ease::OutBack);
    }
}

void Popup::ShowInFront()
{
    Owner().SetSiblingIndex(int(Owner().Parent()->Children().size()) - 1);
    Show();
}

void Popup::Hide()
{
    if (!_isShown)
        return;
    _isShown = false;
    Dimmer->TakesTouches = StaysInTheWay;
    Window->TakesTouches = false;
    Fade(*Dimmer, 0, secondsToGo);
    Fade(*Window, 0, secondsToGo).Ease(Engine::Ease::InCubic); // it goes as a thing, not as a ghost
    // Otherwise the end of Show's scaling would let the window take touches again.
    Engine::KillTweens(Window->Owner());
    Engine::Tween last = Engine::ScaleTo(Window->Owner(), smallScale, secondsToGo);
    last.Ease(Engine::Ease::InQuad);
    // Scales to the size already reached, so it serves as a timer: the owner goes inactive after
    // 0.18 + 0.7 = 0.88 s, and the dimmer takes touches until then.
    if (StaysInTheWay)
        last = Engine::ScaleTo(Window->Owner(), smallScale, secondsToLook).After(secondsToGo);
    last.OnComplete([this] { Owner().SetActive(false); });
    // Raised at the start of the way out, not at its end.
    _hidden.Raise();
}

Engine::Task<> Popup::ShowUntilHiddenAsync()
{
    // This is no coroutine itself, so the popup is shown by the call, before anyone awaits the
    // task.
    Show();
    return Run(WaitUntilHiddenAsync());
}

} // namespace Vorsk::Shared
