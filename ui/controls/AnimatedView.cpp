#include "ui/controls/AnimatedView.h"

#include "engine/stage/Object.h"

namespace Vorsk::Shared
{

Engine::Task<> AnimatedView::Show(bool animate)
{
    Owner().SetActive(true);
    if (animate)
    {
        // What is above it may be switched off meanwhile, and come back.
        if (!co_await animator->PlayAndWaitAsync(inClip) && animator && !animator->IsLive())
            Engine::ClipPose(inClip, animator->Owner()).Show(inClip->Seconds);
        co_return;
    }
    animator->Stop(); // it may be on its way out
    Engine::ClipPose(inClip, animator->Owner()).Show(inClip->Seconds);
}

Engine::Task<> AnimatedView::Hide(bool animate)
{
    if (animate)
        co_await Run(HideAsync());
    else
        Owner().SetActive(false);
}

Engine::Task<> AnimatedView::HideAsync()
{
    // Shown again meanwhile, it stays.
    if (co_await animator->PlayAndWaitAsync(outClip))
        Owner().SetActive(false);
}

} // namespace Vorsk::Shared
