#include "ui/controls/AnimatedView.h"

#include "engine/stage/Object.h"

#include <utility>

namespace Vorsk::Shared
{

Engine::Task<> ComeIn(Engine::Object& view, Engine::Ref<Engine::ClipPlayer> animator,
                      Engine::Asset<Engine::Clip> clip, bool animate)
{
    view.SetActive(true);
    if (animate)
    {
        // What is above it may be switched off meanwhile, and come back.
        if (!co_await animator->PlayAndWaitAsync(clip) && animator && !animator->IsLive())
            Engine::ClipPose(clip, animator->Owner()).Show(clip->Seconds);
        co_return;
    }
    animator->Stop(); // it may be on its way out
    Engine::ClipPose(clip, animator->Owner()).Show(clip->Seconds);
}

Engine::Task<> GoOut(Engine::Ref<Engine::Object> view, Engine::Ref<Engine::ClipPlayer> animator,
                     Engine::Asset<Engine::Clip> clip, bool animate)
{
    // Shown again meanwhile, it stays. But where nobody sees it, no clip ends.
    if (!animate || co_await animator->PlayAndWaitAsync(std::move(clip)) || !animator->IsLive())
        view->SetActive(false);
}

Engine::Task<> AnimatedView::Show(bool animate)
{
    return ComeIn(Owner(), animator, inClip, animate);
}

Engine::Task<> AnimatedView::Hide(bool animate)
{
    return Run(GoOut(Owner(), animator, outClip, animate));
}

} // namespace Vorsk::Shared
