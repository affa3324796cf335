/*
 * Flies a heart from a friend's slot to the lives panel, which opens for it and closes after the
 * last one. Several flights may overlap and share _incomingLives: Show counts a heart in,
 * IncrementLives counts it out on landing, and Hide closes the panel when none is left in the air.
 */
#include "people/social/SocialLivesPanelView.h"

#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/stage/Tween.h"
#include "people/social/SocialScreenSlotView.h"
#include "ui/effects/CanvasEffectPlayer.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

void SocialLivesPanelView::TriggerExtraLifeGainedAnimation(SocialScreenSlotView& from,
                                                           const SocialScreenSlotView& farthest)
{
    Start(FlyAsync(from, farthest));
}

Engine::Task<> SocialLivesPanelView::FlyAsync(SocialScreenSlotView& from,
                                              const SocialScreenSlotView& farthest)
{
    // A copy, because the duration is changed below for this flight alone.
    CanvasMovingParticleData heart = *_effects->GetParticleData(CanvasParticleType::SocialLifeGained);
    const Engine::Vec3f start = from.extraLifeIcon->Owner().WorldPosition();
    const Engine::Vec3f end = heartIconTransform->Owner().WorldPosition();
    const float reference = (farthest.contactItemRect->Owner().WorldPosition() - end).Length();
    // Scales the time between half and full by distance: a heart from the farthest slot takes all
    // of it, one from half as far 0.5 * 0.5 + 0.5 = 0.75. The cap keeps a longer way from taking
    // more.
    heart.movementData.front().movementDuration *=
        std::min((start - end).Length() / reference, 1.0f) * 0.5f + 0.5f;

    // Not awaited, so that the heart needn't wait for the panel to open.
    Start(Show());
    from.Express(AvatarViewAnimation::ThumbsUp, false);
    _effects->SpawnAndForget(heart.spawnEffectFront, start, CanvasParticleRenderOrder::Front);
    co_await _effects->SpawnAndMoveParticle(heart, start, *heartIconTransform, "", {});
    IncrementLives();
    // Read again, since the icon may have moved with the panel during the flight.
    _effects->SpawnAndForget(heart.endEffectFront, heartIconTransform->Owner().WorldPosition(),
                             CanvasParticleRenderOrder::Front);
    co_await Hide();
}

// The lives in the air are the player's already, but he doesn't see them here yet.
Engine::Task<> SocialLivesPanelView::Show()
{
    Owner().SetActive(true);
    // The first heart finds zero and opens the panel; later ones are just counted.
    if (_incomingLives++ > 0)
        co_return;
    ShowLives();
    co_await animator->PlayAndWaitAsync(showClip);
}

void SocialLivesPanelView::ShowLives()
{
    const bool isEndless = _inventory->Amount(Consumable::InfiniteLife) >= 1;
    lifeBarView->ToggleInfiniteLife(isEndless);
    if (isEndless)
        return lifeBarView->UpdateTimeLabel(_inventory->TimeLeft(Consumable::InfiniteLife));
    // With five lives and two hearts in the air it reads 3, and each landing adds one.
    lifeBarView->UpdateLifeLabel(std::to_string(_lives->Life() - _incomingLives));
    // The label is still below the maximum, but nothing is regenerating, so no time is shown.
    if (_incomingLives > 0 && _lives->HasMaxLives())
        lifeBarView->timeText->SetText("");
    else
        lifeBarView->UpdateTimeLabel(_lives->RemainingRegenTime());
}

void SocialLivesPanelView::IncrementLives()
{
    // Lowered before ShowLives, which subtracts it.
    --_incomingLives;
    ShowLives();
    Engine::Object& icon = lifeBarView->IconRect().Owner();
    Engine::FinishTweens(icon);
    Engine::PunchScale(icon, {0.2f, 0.2f, 0.2f}, 0.5f, 5, 0);
}

Engine::Task<> SocialLivesPanelView::Hide()
{
    co_await Clock().DelayAsync(750ms);
    // Another heart is on its way, and its own flight will call Hide again.
    if (_incomingLives > 0)
        co_return;
    // The player may have left the page, where no clip ends.
    const bool isOut = co_await animator->PlayAndWaitAsync(hideClip) || !animator->IsLive();
    // Checked once more, as a heart may have set off while the clip was playing.
    if (isOut && _incomingLives == 0)
        Owner().SetActive(false);
}

} // namespace Vorsk::Shared
