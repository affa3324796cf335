/*
 * Plays the moment when a foreshadowed feature is unlocked. A burst goes off at the bar, a
 * takeover shows the feature's name, and its icon flies from the bar past the middle of the screen
 * to the place where the feature will be found. PlaceOf turns the configured target into a
 * position and, where there is one, an object to bounce. Without a place the icon ends its flight
 * above the middle.
 */
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "events/ladder/EventBarView.h"
#include "levels/start/PlayButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/UIUtils.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/IconColumns.h"
#include "world/screens/NavBarView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"

#include <utility>
#include <vector>

namespace Vorsk::World
{

using Audio::AudioEvents;
using Shared::Online::EventId;
using Order = Shared::CanvasParticleRenderOrder;

namespace
{

constexpr float aboveTheMiddle = 200; // where the feature rests

} // namespace

std::optional<WorldEffectSequencer::FeaturePlace>
WorldEffectSequencer::PlaceOf(ForeshadowTargets target) const
{
    const auto at = [](Engine::Rect& rect) {
        return FeaturePlace{rect.Owner().WorldPosition(), rect.Owner()};
    };
    // Which may come only after this.
    const auto atBar = [&](EventId event) -> std::optional<FeaturePlace>
    {
        const Shared::EventBarView* bar = _with.Views.QueryEventView(event);
        // Without a bar there is nowhere to fly, and the caller drops the last leg of the way.
        if (!bar)
            return {};
        // A hidden bar has no settled place in its column. It is switched on, the column is
        // arranged, the position is read and the old state is put back, with no wait in between,
        // so the player does not see it appear early.
        const bool isShown = bar->Owner().IsActiveSelf();
        bar->Owner().SetActive(true);
        bar->Owner().Parent()->Get<IconColumns>().Arrange();
        const FeaturePlace place = at(*bar->effectTargetRect);
        bar->Owner().SetActive(isShown);
        return place;
    };
    switch (target)
    {
    case ForeshadowTargets::PlayButton:
        return at(*_with.PlayButton.buttonRect);
    case ForeshadowTargets::SaveParent:
        return atBar(EventId::Nurture);
    case ForeshadowTargets::CollectEvent:
        return atBar(EventId::HatOfPossibility);
    case ForeshadowTargets::MissionBar:
        return at(_with.NavBar.GetButtonIconRect(MetaScreenId::Missions));
    case ForeshadowTargets::SocialTab:
        return at(_with.NavBar.GetButtonIconRect(MetaScreenId::Social));
    case ForeshadowTargets::CenterScreen:
        // Has a position but no object, so the burst is played there and nothing bounces.
        return FeaturePlace{StartPosition()};
    default:
        return {};
    }
}

Engine::Task<> WorldEffectSequencer::ForeshadowUnlockSequence(Shared::FeatureId dataFeatureId,
                                                              ForeshadowBarView& bar)
{
    // Checked before anything is spawned, so an unknown feature leaves nothing to clear away.
    const FeatureConfigData* feature = _with.Features.RequestFeatureData(dataFeatureId);
    if (!feature)
        co_return;
    const Engine::Vec3f start = bar.UnlockRect().Owner().WorldPosition();
    _with.Haptics.LightVibration();
    _with.CanvasEffects.SpawnAndForget(Shared::CanvasParticleType::MetaBarFillComplete, start, Order::Front,
                                       Order::Back);
    const Engine::Ref<Shared::CanvasParticle> takeover = _with.CanvasEffects.SpawnTakeover(
        Effect(Shared::CanvasParticleType::ForeshadowUnlockedTakeover).mainEffect);
    takeover->SetupText(_with.Texts.GetMetaString(feature->descriptor), "", 1);
    takeover->PlayAnimationClip({});

    const Shared::CanvasMovingParticleData& effect =
        Effect(Shared::CanvasParticleType::ForeshadowUnlockedItem);
    Shared::CanvasParticle& icon = _with.CanvasEffects.SpawnParticle(effect.mainEffect, start, Order::Front);
    // The picture is awaited before the bar's own icon is switched off, so the bar does not lose
    // its icon while the flying one is still blank.
    co_await icon.SetSprite(feature->sprite, true);
    icon.SetSpriteSize(100, 100, {1, 1}, true);
    _with.Audio.PlayEvent(AudioEvents::FeatureUnlocked);
    bar.DisableRewardIcon();

    const std::optional<FeaturePlace> place = PlaceOf(feature->flyTarget);
    // Each number is the length of a leg in seconds: half a second to the rest 200 above
    // StartPosition, and half a second more to the place, if there is one.
    std::vector<Shared::Waypoint> way{{0, start},
                                      {0.5f, StartPosition() + Engine::Vec3f{0, aboveTheMiddle, 0}}};
    if (place)
        way.push_back({0.5f, place->Position});
    // Held here and awaited further down, after the takeover has hidden. The bounce and the burst
    // thus come after both, whichever takes longer.
    Engine::Task<> flight = _with.CanvasEffects.MoveParticle(icon, effect, std::move(way), {});
    co_await WaitAsync(2);
    takeover->PlayHideAnimationClip();
    co_await WaitAsync(takeover->HideDuration());
    co_await std::move(flight);
    if (place)
    {
        if (place->Target)
            Shared::BounceRect(*place->Target, 0.25f);
        Burst(effect.spawnEffectFront, place->Position, Order::Front);
        _with.Haptics.LightVibration();
    }
    takeover->Owner().Destroy();
}

} // namespace Vorsk::World
