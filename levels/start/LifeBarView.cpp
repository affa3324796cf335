#include "levels/start/LifeBarView.h"

#include "core/audio/AudioService.h"

namespace Vorsk::Shared
{

void LifeBarView::ToggleInfiniteLife(bool state)
{
    amount->SetEnabled(!state);
    infiniteIcon->SetActive(state);
}

Engine::Task<> LifeBarView::ToggleGoldenLife(bool state, bool animate, bool fromPopup)
{
    using Audio::AudioEvents;
    _isGolden = state;
    if (!state)
    {
        if (!animate)
        {
            goldenAnimator->Stop();
            goldenIcon->SetActive(false);
            co_return;
        }
        _audioService->PlayEvent(AudioEvents::GoldenHeartLosingState);
        co_await Run(goldenAnimator->PlayAndWaitAsync(fromPopup ? goldenOutNeutralClip : goldenOutClip));
        if (!_isGolden) // nor does it wait on a page that the player has left
            goldenIcon->SetActive(false);
        co_return;
    }
    if (animate)
    {
        _audioService->PlayEvent(AudioEvents::GoldenHeartFlyToUi);
        // Switched off meanwhile, it stays off.
        if (!co_await Run(
                goldenAnimator->PlayAndWaitAsync(fromPopup ? goldenInClipFromPopup : goldenInClip)) &&
            IsLive())
            co_return;
    }
    else
    {
        _audioService->PlayEvent(AudioEvents::GoldenHeartActiveNoOverlay);
        goldenIcon->SetActive(true);
    }
    timeText->SetText(_texts->Get(goldenHeartLabel));
    goldenAnimator->Play(goldenLoopClip);
}

// Clips end where nobody sees them.
void LifeBarView::OnActivate()
{
    if (!_isGolden)
        return;
    Engine::ClipPose(goldenInClip, goldenAnimator->Owner()).Show(goldenInClip->Seconds);
    goldenAnimator->Play(goldenLoopClip);
}

} // namespace Vorsk::Shared
