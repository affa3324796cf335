/*
 * Fills one mission row and moves its bar. SetupView puts the row at the value the player saw
 * last, and AnimatedUpValues later carries it to the current one; both write through ShowProgress,
 * so bar and text agree. The marks for done and fully done grow in through PopIn.
 */
#include "events/missions/MissionView.h"

#include "engine/stage/Tween.h"
#include "ui/screen/ExtensionMethods.h"

#include <cmath>

namespace Vorsk::Shared
{

void MissionView::SetupView(const std::string& description, SpriteAsset icon, const RewardIconFactory& icons,
                            const WorldMissionManager::Mission& mission)
{
    missionText->Content = description;
    missionIcon->Picture = std::move(icon);
    const Reward& reward = mission.Data.GoalReward;
    // Several currencies are shown as one chest of the reward's tier, a single one as its own
    // icon. The list must not be empty, as at(0) throws.
    if (rewardItemView && reward.CurrencyAmounts.size() > 1)
        icons.CreateChest(*rewardItemView, reward.Tier);
    else if (rewardItemView)
        icons.CreateIcon(*rewardItemView, reward.CurrencyAmounts.at(0));
    HideClaimOverlay();
    ShowProgress(static_cast<float>(mission.Participation.lastSeenValue), mission.Data.GoalCollection);
    if (!mission.Participation.isClaimed)
        return;
    if (rewardItemView)
        rewardItemView->Owner().SetActive(false);
    if (doneImage)
        doneImage->SetActive(false);
    fullyDoneImage->SetActive(true);
}

void MissionView::ShowProgress(float collected, std::int32_t goal)
{
    // The goal must not be zero. 30 of 120 sets the bar to 0.25.
    barSlider->Value = collected / static_cast<float>(goal);
    barText->Content = WithThousandsApart(std::lround(collected)) + "/" + WithThousandsApart(goal);
}

Engine::Task<> MissionView::AnimatedUpValues(std::int32_t goal, std::int32_t lastSeen,
                                             std::int32_t currentValue)
{
    // From 20 to 50 the gain is 30, so a progress of 0.5 shows 35.
    const auto from = static_cast<float>(lastSeen);
    const float gain = static_cast<float>(currentValue) - from;
    co_await Engine::Tweens::Of(*this).Add(*this, 0.5f,
                                           [this, from, gain, goal](float progress)
                                           { ShowProgress(from + gain * progress, goal); });
}

void MissionView::HideClaimOverlay()
{
    claimAnimation->Stop();
    claimOverlay->SetActive(false);
}

void MissionView::PopIn(Engine::Object& mark)
{
    // The full size has to be read before the scale is set to zero, or there would be nothing to
    // grow back to.
    const Engine::Vec3f size = mark.LocalScale;
    mark.LocalScale = {};
    mark.SetActive(true);
    Engine::ScaleTo(mark, size, 0.25f);
}

} // namespace Vorsk::Shared
