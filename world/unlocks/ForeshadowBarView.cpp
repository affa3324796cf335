/*
 * Shows progress towards the next feature as a slider, a count and a picture, and plays the
 * effects around them. SetFeature sets all three at once, while AnimateBarState moves the slider
 * and lets the count follow it. Glow starts the hint, and a click raises OnClicked and then ends
 * it. Construct has to supply the config before a feature is set.
 */
#include "world/unlocks/ForeshadowBarView.h"

#include "engine/stage/Stage.h"
#include "world/unlocks/ForeshadowConfig.h"
#include "world/unlocks/ForeshadowManager.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::World
{

void ForeshadowBarView::OnCreate()
{
    _clicked = mainButton->AddListener(
        [this]
        {
            OnClicked.Raise();
            Glow(false);
        });
}

void ForeshadowBarView::SetFeature(const std::optional<ForeshadowData>& next)
{
    if (!next)
        return;
    SetBarState(next->CurrentProgress, next->MaxProgress);
    SetBarReward(next->FeatureId);
}

void ForeshadowBarView::SetBarState(std::int32_t progress, std::int32_t maxProgress)
{
    // Both are cast first, as whole numbers would turn 3 of 5 into 0. maxProgress has to be above
    // zero.
    slider->Value = static_cast<float>(progress) / static_cast<float>(maxProgress);
    barLabel->Content = std::to_string(progress) + "/" + std::to_string(maxProgress);
}

Engine::Task<> ForeshadowBarView::AnimateBarState(std::int32_t progress, std::int32_t maxProgress)
{
    // Progress beyond the end stops at a full bar: 6 of 5 runs to 1, and the label ends at 5/5.
    const float part = static_cast<float>(std::min(progress, maxProgress)) / static_cast<float>(maxProgress);
    co_await Engine::TweenValue(*slider, slider->Value, part, 0.35f)
        .OnStep([this, maxProgress] { ShowCount(maxProgress); });
}

// Reads the count back from the slider, so both agree at every step of the tween. The cast cuts
// off fractions: without the tolerance, 2.99999 would show as 2.
void ForeshadowBarView::ShowCount(std::int32_t maxProgress)
{
    // What is a whole number may be a little less in floats.
    const auto progress = static_cast<std::int32_t>(slider->Value * static_cast<float>(maxProgress) +
                                                    Engine::Stage::TimeTolerance);
    barLabel->Content = std::to_string(progress) + "/" + std::to_string(maxProgress);
}

void ForeshadowBarView::SetBarReward(Shared::FeatureId feature)
{
    // Undoes DisableRewardIcon. A feature without an entry in the config keeps the picture that
    // was there before.
    rewardIcon->SetEnabled(true);
    if (const FeatureConfigData* data = _config->RequestFeatureData(feature))
        rewardIcon->Picture = data->sprite;
}

Engine::Task<> ForeshadowBarView::ShowFullAsync()
{
    particleBack->SetActive(true);
    particleFront->SetActive(true);
    co_await unlockAnimation->PlayAndWaitAsync("full");
    co_await Clock().DelayAsync(std::chrono::milliseconds(500)); // until the last sparks are out
    particleBack->SetActive(false);
    particleFront->SetActive(false);
}

void ForeshadowBarView::Glow(bool trigger)
{
    glowingAnimator->SetActive(trigger);
    if (trigger)
        Start(HintAsync());
    else
        EndHint();
}

Engine::Task<> ForeshadowBarView::HintAsync()
{
    // Only the clip ends by itself; glowingAnimator stays active until Glow(false).
    co_await animator->PlayAndWaitAsync(hintingClip);
    EndHint();
}

// The bar may come or go instead by now.
void ForeshadowBarView::EndHint()
{
    if (animator->Default != hintingClip)
        return;
    animator->Stop();
    // Stopping alone could leave the bar in the middle of a movement, so it is put back to the
    // clip's first pose.
    Engine::ClipPose(hintingClip, animator->Owner()).Show(0);
}

} // namespace Vorsk::World
