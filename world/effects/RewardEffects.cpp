/*
 * Flies rewards from where they appear to the part of home that keeps them. PlaceOf chooses the
 * destination, SpawnReward makes an icon and SendReward lets it go; one RewardSequence combines
 * these for plain amounts, while the other takes over icons that are already on the screen. Coins
 * usually leave as a CoinSequence instead of an icon. Missions and gifts have flights of their
 * own. Flights started in _tasks are not awaited, so those sequences end after a fixed time.
 */
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "levels/start/PlayButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/UIUtils.h"
#include "ui/views/RewardItemView.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"

#include <algorithm>
#include <cmath>

// Rewards on their way to the place that keeps them.
namespace Vorsk::World
{

using Order = Shared::CanvasParticleRenderOrder;

// A consumable that is not named here ends at the play button, so a new one needs a case only if
// it is kept elsewhere.
Engine::Rect& WorldEffectSequencer::PlaceOf(Shared::Consumable consumable) const
{
    switch (consumable)
    {
    case Shared::Consumable::Life:
    case Shared::Consumable::InfiniteLife:
        return _with.TopAreaView.Lives->IconRect();
    case Shared::Consumable::SocialCoin:
    case Shared::Consumable::GatheredLife:
        return _with.NavBar.GetButtonIconRect(MetaScreenId::Social);
    case Shared::Consumable::Coin:
        return _with.TopAreaView.Coins->GetRectIcon();
    default: // what is used in levels
        return *_with.PlayButton.buttonRect;
    }
}

Engine::Task<> WorldEffectSequencer::RewardSequence(std::vector<Engine::Ref<Shared::RewardItemView>> rewards,
                                                    std::vector<Shared::ConsumableAmount> rewardData,
                                                    bool noTargets, bool additionalEffects)
{
    const Shared::CanvasMovingParticleData& effect = Effect(Shared::CanvasParticleType::Reward);
    const float seconds = effect.movementData[0].movementDuration;
    // The two lists are matched by index, and the shorter one sets the end, so a surplus icon or
    // amount is left alone.
    for (std::size_t index = 0; index < rewards.size() && index < rewardData.size(); ++index)
    {
        Engine::Object& icon = rewards[index]->Owner();
        const Shared::ConsumableAmount& amount = rewardData[index];
        const Engine::Vec3f start = icon.WorldPosition();
        // The icon gives way to a CoinSequence from the same spot, which is why start is read
        // before Destroy. With noTargets, coins are treated like the rest.
        if (amount.Consumable == Shared::Consumable::Coin && !noTargets)
        {
            icon.Destroy();
            _tasks.Start(CoinSequence(amount.Amount, 1, start, {}));
            continue;
        }
        // Keep::World leaves the icon where it is seen while it moves to the front canvas, so the
        // flight begins without a jump.
        icon.SetParent(_with.CanvasEffects.GetFrontCanvas(), Engine::Keep::World);
        // An icon larger than 1.4 shrinks quickly, in 0.2 seconds; one that is smaller grows
        // during the whole flight.
        Engine::ScaleTo(icon, 1.4f, icon.LocalScale.x > 1.4f ? 0.2f : seconds);
        Engine::Object& place = PlaceOf(amount.Consumable).Owner();
        // With noTargets the way ends where it began, after 0.1 seconds, so the icon stays in its
        // place and the landing callback still runs.
        const Shared::Waypoint end =
            noTargets ? Shared::Waypoint{0.1f, start} : Shared::Waypoint{seconds, place.WorldPosition()};
        // The callback runs after this round of the loop is over. It therefore holds the place as
        // a Ref and the end as a copy.
        _tasks.Start(_with.CanvasEffects.MoveParticle(
            icon.Get<Shared::CanvasParticle>(), effect, {{0, start}, end},
            [this, place = Engine::Ref(place), end, additionalEffects, &effect]
            {
                Shared::BounceRect(*place, 0.1f);
                _with.Haptics.LightHaptic();
                if (additionalEffects)
                    Burst(effect.endEffectFront, end.position, Order::Front);
            }));
    }
    co_await WaitAsync(1.5f);
}

Shared::RewardItemView& WorldEffectSequencer::SpawnReward(const Shared::ConsumableAmount& amount,
                                                          Engine::Vec3f place, float scale, Order order)
{
    Engine::Object& icon =
        _with.CanvasEffects.SpawnParticle(Effect(Shared::CanvasParticleType::Reward).mainEffect, place, order)
            .Owner();
    // Multiplies the scale the prefab came with, so a scale of 1 leaves it unchanged.
    icon.LocalScale = icon.LocalScale * scale;
    auto& view = icon.Get<Shared::RewardItemView>();
    _with.RewardIcons.CreateIcon(view, amount);
    return view;
}

// Takes the view over: a coin's icon is destroyed at once and the others fly off, so the caller
// should not use the view afterwards.
void WorldEffectSequencer::SendReward(Shared::RewardItemView& view, const Shared::ConsumableAmount& amount)
{
    const Engine::Vec3f start = view.Owner().WorldPosition();
    if (amount.Consumable == Shared::Consumable::Coin)
    {
        view.Owner().Destroy();
        return _tasks.Start(CoinSequence(amount.Amount, 1, start, {}));
    }
    const Shared::CanvasMovingParticleData& effect = Effect(Shared::CanvasParticleType::Reward);
    const Engine::Vec3f end = PlaceOf(amount.Consumable).Owner().WorldPosition();
    _tasks.Start(_with.CanvasEffects.MoveParticle(
        view.Owner().Get<Shared::CanvasParticle>(), effect,
        {{0, start}, {effect.movementData[0].movementDuration, end}},
        [this, end, &effect] { Burst(effect.endEffectFront, end, Order::Front); }));
}

Engine::Task<> WorldEffectSequencer::RewardSequence(std::vector<Shared::ConsumableAmount> consumable,
                                                    std::vector<Engine::Vec3f> startPosition, float scale,
                                                    bool useSpawnFX, bool useDelays)
{
    std::vector<Engine::Ref<Shared::RewardItemView>> icons;
    for (std::size_t index = 0; index < consumable.size(); ++index)
    {
        // When there are fewer positions than amounts, the last one serves the rest: with five
        // amounts and two positions, the indices are 0, 1, 1, 1, 1. One amount already needs at
        // least one position, or at() throws.
        const Engine::Vec3f start = startPosition.at(std::min(index, startPosition.size() - 1));
        icons.emplace_back(SpawnReward(consumable[index], start, scale, Order::Front));
        if (useSpawnFX)
            icons.back()->PlayAnimation(_with.Audio);
        // With delays the icons appear one by one and then rest. Three of them take 3 times 0.2
        // plus 1.2, so 1.8 seconds pass before they leave together.
        if (useDelays)
            co_await WaitAsync(0.2f);
    }
    if (useDelays)
        co_await WaitAsync(1.2f);
    // icons and consumable were filled in the same order, so one index fits both.
    for (std::size_t index = 0; index < icons.size(); ++index)
        SendReward(*icons[index], consumable[index]);
    co_await WaitAsync(1.5f);
}

void WorldEffectSequencer::RewardSequenceSingleItem(Engine::Vec3f startPos,
                                                    const Shared::ConsumableAmount& ca)
{
    SendReward(SpawnReward(ca, startPos, 1.3f, Order::Priority), ca);
}

Engine::Task<> WorldEffectSequencer::RewardSequenceDailyMissionSingleItem(int index, Engine::Object& reward,
                                                                          Engine::Rect& targetRect,
                                                                          Engine::Vec3f middlePos,
                                                                          Engine::Vec3f startPos,
                                                                          float addedPause)
{
    // A copy, because the changes below are for this one reward and must not reach the shared
    // effect data.
    Shared::CanvasMovingParticleData effect = Effect(Shared::CanvasParticleType::DailyMissionReward);
    // The index varies the flight so that rewards sent together take different ways. Index 2 uses
    // the third movement for its first leg and so needs three entries in movementData; the others
    // need two.
    if (index == 1)
    {
        effect.randomOffsetY = {8, 8};
        effect.randomQuotient = 0.4f;
    }
    else if (index == 2)
        effect.movementData[0] = effect.movementData.at(2);
    effect.pauseDuration = effect.pauseDuration + Engine::Vec2f{addedPause, addedPause};
    const float toMiddle = effect.movementData[0].movementDuration;
    const float toTarget = effect.movementData.at(1).movementDuration;

    Shared::CanvasParticle& particle =
        _with.CanvasEffects.SpawnParticle(effect.mainEffect, startPos, Order::Priority);
    Engine::Object& carrier = particle.Owner();
    // The reward hangs on the particle and travels with it; the zero LocalPosition puts it at the
    // particle's origin.
    reward.SetParent(carrier, Engine::Keep::World);
    reward.LocalPosition = {};
    // Runs beside the flight and uses its times: it grows to 1.75 on the way to the middle,
    // bursts, pauses, and is back at 1 on the way to the target. A change to the legs has to be
    // made in both.
    Engine::Sequence(carrier)
        .Then(Engine::ScaleTo(carrier, 1.75f, toMiddle))
        .Call([this, &carrier, burst = effect.spawnEffectBack]
              { Burst(burst, carrier.WorldPosition(), Order::Front); })
        .Wait(effect.pauseDuration.x)
        .Then(Engine::ScaleTo(carrier, 1, toTarget))
        .Play();
    Burst(effect.spawnEffectFront, startPos, Order::Front);
    _with.Haptics.LightHaptic();

    // Kept as a Ref because it is used again after the flight.
    const Engine::Ref<Engine::Object> target = targetRect.Owner();
    co_await _with.CanvasEffects.MoveParticle(
        particle, effect, {{0, startPos}, {toMiddle, middlePos}, {toTarget, target->WorldPosition()}}, {});
    Shared::BounceRect(*target, 0.3f);
    _with.Haptics.LightHaptic();
    Burst(effect.endEffectFront, target->WorldPosition(), Order::Front);
}

namespace
{

// The farther, the longer.
float GiftSeconds(Engine::Vec3f from, Engine::Vec3f to)
{
    // 0.002 seconds for each unit of distance, held between 0.6 and 1: 200 units give 0.6, 400
    // give 0.8, and from 500 on it is 1. The depth does not count.
    return std::clamp(std::hypot(to.x - from.x, to.y - from.y) * 0.002f, 0.6f, 1.0f);
}

} // namespace

// No coroutine itself: the gift's position and the flight time are worked out during the call, and
// only the slot is passed on by reference. The empty last argument means no final scale.
Engine::Task<> WorldEffectSequencer::GiftSequence(Engine::Rect& giftRect, Engine::Rect& slotRect)
{
    const Engine::Vec3f from = giftRect.Owner().WorldPosition();
    return FlyGiftAsync(Shared::CanvasParticleType::Socialgift, from, slotRect,
                        GiftSeconds(from, slotRect.Owner().WorldPosition()), {});
}

// Flies to the play button and shrinks to a quarter on the way.
Engine::Task<> WorldEffectSequencer::GiftSocialBoosterSequence(Engine::Rect& giftRect)
{
    const Engine::Vec3f from = giftRect.Owner().WorldPosition();
    Engine::Rect& slot = _with.PlayButton.MultiParent();
    return FlyGiftAsync(Shared::CanvasParticleType::SocialBooster2, from, slot,
                        GiftSeconds(from, slot.Owner().WorldPosition()), 0.25f);
}

// Takes 0.45 seconds whatever the distance, unlike the two above.
Engine::Task<> WorldEffectSequencer::RetrySocialBoosterSequence(Engine::Rect& giftRect,
                                                                Engine::Rect& slotRect)
{
    return FlyGiftAsync(Shared::CanvasParticleType::SocialBooster1, giftRect.Owner().WorldPosition(),
                        slotRect, 0.45f, 0.35f);
}

// It grows on its way, or shrinks to fit where it goes.
Engine::Task<> WorldEffectSequencer::FlyGiftAsync(Shared::CanvasParticleType type, Engine::Vec3f from,
                                                  Engine::Rect& slot, float seconds,
                                                  std::optional<float> endScale)
{
    const Shared::CanvasMovingParticleData& effect = Effect(type);
    // Read once, so the gift flies to where the slot was at the start, even if the slot moves
    // meanwhile.
    const Engine::Vec3f to = slot.Owner().WorldPosition();
    Shared::CanvasParticle& gift =
        _with.CanvasEffects.SpawnParticle(effect.mainEffect, from, Order::Priority);
    BurstAtStart(effect, from);
    // Either change of size lasts as long as the flight, so both end together. Without endScale
    // the gift only swells for a moment and returns to its size.
    if (endScale)
        Engine::ScaleTo(gift.Owner(), *endScale, seconds).Ease(Engine::Ease::InCubic);
    else
        Engine::PunchScale(gift.Owner(), {1.25f, 1.25f, 1.25f}, seconds, 1, 0);
    // Awaited, so that the burst at the end comes when the gift has arrived.
    co_await _with.CanvasEffects.MoveParticle(gift, effect, {{0, from}, {seconds, to}}, {});
    BurstAtEnd(effect, to);
}

} // namespace Vorsk::World
