/*
 * Fills the missions' page from the mission manager and passes presses on as events.
 * SetupCurrentMissions puts the rows at their last seen values and sets up the weekly part;
 * AnimateUpMissions then moves the rows to the current values, one after another. The running
 * animations share the scope _filling, so a new start ends the earlier ones. Construct must come
 * before OnCreate, which already uses the icons and the input.
 */
#include "events/missions/WorldMissionView.h"

#include "engine/stage/Stage.h"
#include "events/missions/MissionLook.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/GlobalInputHandler.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using WorldMissionStructure::WeeklyRewardMissions;

void WorldMissionView::OnCreate()
{
    // Keeps the connections in the view, so that the listeners, which capture this, are held
    // together with it.
    const auto on = [this](ButtonView& button, ButtonView::Callback callback)
    { _connections.push_back(button.AddListener(std::move(callback))); };
    on(*claimAllButton, [this] { ClaimAllPressed.Raise(); });
    on(*infoButton, [this] { TriggerMissionInfoPopup(); });
    on(*missionInfoCloseButton, [this] { missionInfoPopup->Hide(); });
    // The index is captured by value, as the loop variable is gone when the button is pressed.
    for (std::size_t index = 0; index < missionViews.size(); ++index)
        on(*missionViews[index]->claimButton, [this, index] { ClaimPressed.Raise(index); });
    for (std::size_t index = 0; index < weeklyRewardButtons.size(); ++index)
        on(*weeklyRewardButtons[index], [this, index] { WeeklyRewardPressed.Raise(index); });
    chestContentTab->Initialise(*_rewardIcons);
    // A touch on a chest opens it again when the finger is lifted.
    _connections.push_back(
        _input->OnPointerDown.Connect([this](Engine::Vec3f) { chestContentTab->OnHide(); }));
}

void WorldMissionView::SetupCurrentMissions()
{
    const auto missions = _missions->FetchAllMissions();
    countdownText->SetExpireDateTime(_missions->GetCurrentDailyEndTime());
    weeklyCountdown->SetExpireDateTime(_missions->GetCurrentWeeklyEndTime());
    // There must be at least as many views as missions, or at() throws.
    for (std::size_t index = 0; index < missions.size(); ++index)
        missionViews.at(index)->SetupView(ResolveDescriptionString(missions[index].Data, *_texts),
                                          FetchMissionIcon(missions[index].Data, *_goalIcons, *_assets),
                                          *_rewardIcons, missions[index]);
    // One claimable mission has its own button, so the button for all appears from two on.
    footerAnimation->Owner().SetActive(_missions->ClaimableMissions().size() > 1);
    footerAnimation->Play("In");
    SetupWeeklyData();
}

void WorldMissionView::SetupWeeklyData()
{
    const auto chests = WeeklyRewardMissions();
    const std::int32_t points = _missions->GetWeeklyCollection();
    std::size_t target = 0; // the next chest, or the last
    for (std::size_t index = 0; index < chests.size(); ++index)
        if (chests[index].Threshold <= points)
        {
            // A chest that has been reached gets its other picture; the rest keep the one they
            // have.
            weeklyRewardChests.at(index)->Picture =
                _sprites->RequestRewardChestSprite(chests[index].Chest.Tier, true);
            // Without the limit, reaching the last chest would point past the end of the list. The
            // list itself must not be empty.
            target = std::min(index + 1, chests.size() - 1);
        }
    // With thresholds 10, 30 and 60 and 20 points, the target is chest 1 and previous is 10, so
    // way is 10 / 20 = 0.5.
    const std::int32_t previous = target == 0 ? 0 : chests[target - 1].Threshold;
    const float way =
        static_cast<float>(points - previous) / static_cast<float>(chests[target].Threshold - previous);
    // The slider's stops need not be evenly spaced, so the way is measured between two of them.
    // With stops 0, 0.3, 0.6 and 1, target 1 and way 0.5 give 0.45. The list needs one entry more
    // than there are chests.
    const float start = weeklySliderGoals.at(target);
    weeklySlider->Value = start + way * (weeklySliderGoals.at(target + 1) - start);
    weeklyFooter->Content = std::to_string(points) + "/" + std::to_string(chests.back().Threshold);
}

void WorldMissionView::AnimateUpMissions()
{
    _filling.End();
    _filling.Start(AnimateAsync(_missions->FetchAllMissions()));
}

Engine::Task<> WorldMissionView::AnimateAsync(std::vector<WorldMissionManager::Mission> missions)
{
    co_await Clock().DelayAsync(std::chrono::milliseconds(2 * baseAnimateDelay));
    for (std::size_t index = 0; index < missions.size(); ++index)
    {
        // Started without waiting, so rows can overlap. A row that has nothing to fill adds no
        // delay: if the first and third of three changed, they start 0 and 100 ms after the first
        // wait, with the default delay.
        _filling.Start(AnimateRowAsync(index, missions[index]));
        if (missions[index].Participation.lastSeenValue != missions[index].Participation.currentCollected)
            co_await Clock().DelayAsync(std::chrono::milliseconds(animateIndexDelay));
    }
}

Engine::Task<> WorldMissionView::AnimateRowAsync(std::size_t index, WorldMissionManager::Mission mission)
{
    // Refers to the coroutine's own copy of the mission. A reference parameter could outlive the
    // list in AnimateAsync, which may finish before its rows do.
    const auto& progress = mission.Participation;
    if (progress.lastSeenValue != progress.currentCollected)
        co_await missionViews.at(index)->AnimatedUpValues(mission.Data.GoalCollection, progress.lastSeenValue,
                                                          progress.currentCollected);
    // It may have been claimed with the others meanwhile.
    if (std::ranges::count(_missions->ClaimableMissions(), index) > 0)
        missionViews.at(index)->ShowClaimOverlay();
}

void WorldMissionView::ShowWeeklyRewardChestContent(const Reward& reward, std::size_t index)
{
    chestContentTab->OnShow(reward, weeklyRewardButtons.at(index)->ButtonRect(), false, false);
}

} // namespace Vorsk::Shared
