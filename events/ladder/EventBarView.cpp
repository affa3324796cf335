/*
 * Draws an event's progress, reward and countdown from values handed in, using services that
 * Construct must have set before. SetBarData fills everything at once; later AnimateBarState moves
 * the slider and UpdateBarReward swaps the icon, as tasks that a caller can await.
 * StartUpdateEventBar and FinishUpdateEventBar enclose such a run. They share _update, which
 * AwaitUpdateEventBar waits on, and _isOpenedByUpdate, which decides whether the bar closes again
 * afterwards.
 */
#include "events/ladder/EventBarView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Tween.h"
#include "events/CollectEvents.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

constexpr float openWidth = 300;
constexpr float openSeconds = 0.3f;
constexpr float fillSeconds = 0.55f;

std::string WriteProgress(std::int32_t progress, std::int32_t maxProgress)
{
    return WithThousandsApart(progress) + "/" + WithThousandsApart(maxProgress);
}

} // namespace

void EventBarView::SetupDisabled()
{
    HideEndOfContentPlacement();
    SetBarText("");
    // Without sliderRect the bar cannot open or close, so the slider stays as it is.
    if (!sliderRect)
        return;
    sliderRect->SetWidth(0);
    slider->Owner().SetActive(false);
}

void EventBarView::SetBarData(const WorldEvent& activeEvent, const WorldEventState& eventState,
                              bool showTimer, bool showTarget)
{
    if (const CollectEvent* collected = FindCollectEvent(activeEvent.Id()))
        collectImage->Picture = _sprites->RequestCollectionSprite(collected->Item);
    if (showTimer)
        SetExpiration(eventState.EndForPlayer());
    SetBarState(eventState.NumCollected(), eventState.CurrentTarget());
    ShowRewardOf(activeEvent, eventState);
    if (!sliderRect)
        return;
    // Start lets the opening run by itself: SetBarData returns while the bar is still growing.
    if (showTarget)
        return Start(ExtendCollectionBar());
    sliderRect->SetWidth(0);
    slider->Owner().SetActive(false);
}

void EventBarView::ShowRewardOf(const WorldEvent& activeEvent, const WorldEventState& eventState)
{
    // The reward level must be a valid index even for a finished event, because the reward is read
    // before Finished is asked.
    SetBarReward(_rewards->GetReward(
        activeEvent.RewardStructure().at(static_cast<std::size_t>(eventState.RewardLevel()))));
    maxOutObj->SetActive(eventState.Finished());
    rewardIcon->Owner().SetActive(!eventState.Finished());
}

void EventBarView::SetBarState(std::int32_t progress, std::int32_t maxProgress)
{
    // A fill animation still under way would overwrite the value set below.
    Engine::Tweens::Of(*slider).Kill(*slider);
    if (barText)
        barText->Content = WriteProgress(progress, maxProgress);
    // The 0.01 lifts the value just above the exact fraction: 3 of 10 gives 0.301, and 0 of 10
    // gives 0.001. maxProgress must be above zero.
    slider->Value = (static_cast<float>(progress) + 0.01f) / static_cast<float>(maxProgress);
}

void EventBarView::SetBarState(const WorldEvent& activeEvent, const WorldEventState& eventState)
{
    _blockUpdate = true;
    SetBarState(eventState.NumCollected(), eventState.CurrentTarget());
    ShowRewardOf(activeEvent, eventState);
}

void EventBarView::SetBarReward(const Reward& reward)
{
    // Two currencies become one chest of the reward's tier, and maxOutRewardIcon keeps its
    // picture. A single one gets its own icon in both places. The list must not be empty.
    if (reward.CurrencyAmounts.size() > 1)
        return _icons->CreateChest(*rewardIcon, reward.Tier);
    _icons->CreateIcon(*rewardIcon, reward.CurrencyAmounts.at(0));
    if (maxOutRewardIcon)
        _icons->CreateIcon(*maxOutRewardIcon, reward.CurrencyAmounts[0]);
}

Engine::Task<> EventBarView::AnimateBarState(std::int32_t progress, std::int32_t maxProgress)
{
    const float full = static_cast<float>(maxProgress);
    // Starts from wherever the slider stands and stops at full: 12 of 10 ends at 1, not 1.2.
    co_await Engine::TweenValue(*slider, slider->Value,
                                static_cast<float>(std::min(progress, maxProgress)) / full, fillSeconds)
        .OnStep(
            [this, full, maxProgress]
            {
                // The number is read back from the slider so that it counts along: at 0.5 with a
                // maximum of 40 it says 20/40.
                if (barText)
                    barText->Content = WriteProgress(
                        static_cast<std::int32_t>(std::nearbyint(slider->Value * full)), maxProgress);
            });
}

Engine::Task<> EventBarView::UpdateBarReward(Reward reward, bool shouldFlipToMaxed)
{
    // The last reward was passed earlier, so there is no icon to swap and `reward` goes unused.
    if (!rewardIcon->Owner().IsActiveSelf() && maxOutObj->IsActiveSelf())
    {
        co_await maxOutAnimation->PlayAndWaitAsync();
        co_return;
    }
    const auto swap = [this, reward = std::move(reward), shouldFlipToMaxed]
    {
        _haptics->LightHaptic();
        _audioService->PlayEvent(Audio::AudioEvents::BarReached);
        // Comes before the flip, so that maxOutRewardIcon can have its picture by the time
        // maxOutObj appears.
        SetBarReward(reward);
        if (!shouldFlipToMaxed)
            return;
        maxOutObj->SetActive(true);
        rewardIcon->Owner().SetActive(false);
    };
    // Without a clip there is no event to wait for, and scaling the icon takes its place.
    if (!rewardReachedClip)
    {
        co_await SwapRewardAsync(swap);
        co_return;
    }
    co_await ChangeDuringAsync(rewardReachedClip, "SwapReward",
                               [this, swap]
                               {
                                   _effects->SpawnAndForget(CanvasParticleType::MetaBarFillComplete,
                                                            rewardIcon->Owner().WorldPosition(),
                                                            CanvasParticleRenderOrder::Priority,
                                                            CanvasParticleRenderOrder::Back);
                                   swap();
                               });
}

// The icon grows, bursts, and comes back as the next one.
Engine::Task<> EventBarView::SwapRewardAsync(std::function<void()> swap)
{
    Engine::Object& icon = rewardIcon->Owner();
    // Not awaited: the growth takes 0.18 s of the 450 ms below, and the icon stays large for the
    // rest.
    Engine::ScaleTo(icon, 1.5f, 0.18f);
    co_await Clock().DelayAsync(450ms);
    _effects->SpawnAndForget(_effects->GetParticleData(CanvasParticleType::MetaBarFillComplete)->mainEffect,
                             icon.WorldPosition(), CanvasParticleRenderOrder::Front);
    co_await Engine::ScaleTo(icon, 0.1f, 0.2f);
    // The picture changes while the icon is at a tenth of its size, where the switch hardly shows.
    swap();
    co_await Engine::ScaleTo(icon, 1, 0.18f).Ease(Engine::Ease::OutBack);
}

Engine::Task<> EventBarView::ChangeDuringAsync(Engine::Asset<Engine::Clip> clip, std::string event,
                                               std::function<void()> change)
{
    const Engine::Connection called = animator->On(event,
                                                   [&change](bool)
                                                   {
                                                       // Empties `change` before calling it. A clip that
                                                       // raises the event twice still changes things once,
                                                       // and the check after the clip can tell that it is
                                                       // done.
                                                       if (const auto once = std::exchange(change, nullptr))
                                                           once();
                                                   });
    co_await animator->PlayAndWaitAsync(clip);
    // If the event never came, the change is made here, so that the new reward or placement is not
    // lost. The animator is tested again because it may have gone during the wait.
    if (change && animator) // something else has stopped the clip
        change();
}

Engine::Task<> EventBarView::ExtendCollectionBar()
{
    slider->Owner().SetActive(true);
    co_await ResizeAsync(0, openWidth);
}

Engine::Task<> EventBarView::RetractCollectionBar()
{
    co_await ResizeAsync(openWidth, 0);
    // Comes after the shrinking, or the bar would vanish at full width. StartUpdateEventBar reads
    // this active state to tell an open bar from a closed one.
    slider->Owner().SetActive(false);
}

Engine::Task<> EventBarView::ResizeAsync(float from, float to)
{
    sliderRect->SetWidth(from);
    co_await Engine::TweenValue(*sliderRect, sliderRect->SizeDelta.x, to, openSeconds);
}

void EventBarView::StartUpdateEventBar()
{
    if (_update)
        _update->Complete(); // who waits for an earlier one has waited long enough
    // Destroys the earlier completion, which therefore has to be completed first.
    _update.emplace();
    // When the bar is still open from a run just before, _isOpenedByUpdate stays true, and the end
    // of the new run closes it. A bar that was open anyway is left open.
    if (!sliderRect || slider->Owner().IsActiveSelf())
        return;
    _isOpenedByUpdate = true;
    Start(ExtendCollectionBar());
}

void EventBarView::FinishUpdateEventBar()
{
    if (_update)
        _update->Complete();
    if (_isOpenedByUpdate)
        Start(CloseAfterUpdateAsync());
}

Engine::Task<> EventBarView::CloseAfterUpdateAsync()
{
    // Leaves room for the next run. If one starts 400 ms after the finish, this wakes at 600 ms,
    // finds it under way and leaves the bar open for it.
    co_await Clock().DelayAsync(600ms);
    if (!_update->IsDone() || !_isOpenedByUpdate) // it goes on, or another one has closed it
        co_return;
    _isOpenedByUpdate = false;
    co_await RetractCollectionBar();
}

Engine::Task<> EventBarView::AwaitUpdateEventBar()
{
    // Before the first StartUpdateEventBar there is nothing to wait for, and the task ends at
    // once.
    if (_update)
        co_await *_update;
}

void EventBarView::SetupEndOfContentSkin(const UIGradientLookup& gradients)
{
    gradients.SetupImage(*timerBg, UIStyleSetup::Pet);
    gradients.SetupImage(*fullBg, UIStyleSetup::Pet);
}

void EventBarView::UpdateEndOfContentPlacement(std::string placement, bool animate)
{
    if (!animate)
        return ShowPlacement(placement);
    // The closure owns the text, since the clip goes on after this call has returned.
    Start(ChangeDuringAsync(eocPlacementUpdateClip, "PlacementSignalCalled",
                            [this, placement = std::move(placement)] { ShowPlacement(placement); }));
}

void EventBarView::ShowPlacement(const std::string& placement)
{
    if (!eocPlacementText)
        return;
    eocPlacementText->Content = placement;
    // An empty placement hides the text's parent as well; HideEndOfContentPlacement relies on
    // this.
    eocPlacementText->Owner().Parent()->SetActive(!placement.empty());
}

} // namespace Vorsk::Shared
