/*
 * Fades a view in and out through the CanvasGroup beside it; both directions first kill the tween
 * that still runs.
 */
#include "ui/controls/FadingView.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"

namespace Vorsk::Shared
{

void FadingView::Show()
{
    auto& group = Owner().Get<Engine::CanvasGroup>();
    // A view caught while fading out is still active and goes on from its present alpha, without a
    // jump to 0.
    if (!Owner().IsActiveSelf())
        group.Alpha = 0;
    Owner().SetActive(true);
    group.TakesTouches = true;
    Engine::Tweens::Of(group).Kill(group);
    Engine::TweenValue(group, group.Alpha, 1, Seconds);
}

void FadingView::Hide()
{
    auto& group = Owner().Get<Engine::CanvasGroup>();
    group.TakesTouches = false;
    Engine::Tweens::Of(group).Kill(group);
    Engine::TweenValue(group, group.Alpha, 0, Seconds).OnComplete([this] { Owner().SetActive(false); });
}

} // namespace Vorsk::Shared
