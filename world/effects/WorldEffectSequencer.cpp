/*
 * Plays the flights of coins, tokens, texts and badges across the interface, with their sounds,
 * vibrations and bursts. A sequence looks up its effect data by type, starts from the middle of
 * the screen or a given place, reads the target's world position from a view and hands the flight
 * to the canvas effect player. CoinSequence starts its coins in _tasks so that several can be in
 * the air at once, and LandCoin raises the counter as each one arrives. Apart from those running
 * tasks, nothing is kept between calls.
 */
#include "world/effects/WorldEffectSequencer.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "levels/start/PlayButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/UIUtils.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"

#include <algorithm>
#include <chrono>
#include <string>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Audio::AudioEvents;
using Engine::FrameClock;
using Order = Shared::CanvasParticleRenderOrder;

// Parties is copied but consists of references, so the stage, views and services behind it have to
// outlive the sequencer and its running flights.
WorldEffectSequencer::WorldEffectSequencer(const Parties& parties)
    : _with(parties)
{
}

Engine::Vec3f WorldEffectSequencer::StartPosition() const
{
    // The size is converted to canvas units before it is halved: a screen that maps to 1000 by
    // 2000 units gives (500, 1000, 0). It is worked out on each call, so a changed screen size
    // counts from the next call on.
    const Engine::Screen& screen = _with.Stage.Screen;
    const Engine::Vec2f middle = Engine::Canvas::FromScreen(screen, screen.Size) * 0.5f;
    return {middle.x, middle.y, 0};
}

// Hands out a reference into the effect player's dictionary. Sequences hold it across their waits,
// so an entry has to stay in place while a flight uses it.
const Shared::CanvasMovingParticleData& WorldEffectSequencer::Effect(Shared::CanvasParticleType type) const
{
    return _with.CanvasEffects._vfxDictionary.at(type);
}

void WorldEffectSequencer::Burst(const Shared::ParticleTemplate& particle, Engine::Vec3f place, Order order)
{
    if (particle)
        _with.CanvasEffects.SpawnAndForget(particle, place, order);
}

void WorldEffectSequencer::BurstAtStart(const Shared::CanvasMovingParticleData& effect, Engine::Vec3f place)
{
    Burst(effect.spawnEffectFront, place, Order::Front);
    Burst(effect.spawnEffectBack, place, Order::Back);
}

void WorldEffectSequencer::BurstAtEnd(const Shared::CanvasMovingParticleData& effect, Engine::Vec3f place)
{
    Burst(effect.endEffectFront, place, Order::Front);
    Burst(effect.endEffectBack, place, Order::Back);
}

Engine::Task<> WorldEffectSequencer::WaitAsync(float seconds)
{
    co_await _with.Stage.Clock.DelayAsync(FrameClock::Seconds(seconds));
}

Engine::Task<> WorldEffectSequencer::CoinSequence(int number, int multiplier,
                                                  std::optional<Engine::Vec3f> start,
                                                  std::optional<float> textSize)
{
    const Shared::CanvasMovingParticleData& coin = Effect(Shared::CanvasParticleType::Coin);
    const Engine::Vec3f from = start.value_or(StartPosition());
    const Engine::Vec3f target = _with.TopAreaView.Coins->GetRectIcon().Owner().WorldPosition();
    const int total = number * multiplier;
    // One coin stands for 20 of the total, within 3 and 10. A total of 130 gives 6 coins, 40 would
    // give 2 and is raised to 3, and 1000 would give 50 and is cut to 10. The lower bound also
    // keeps the divisions by coins below from dividing by zero.
    const int coins = std::clamp(total / 20, 3, 10);
    if (textSize)
        _tasks.Start(TextSequence(number, *textSize, from, Switcher::GridColor::Yellow, multiplier, 0));
    BurstAtStart(coin, from);
    for (int left = coins; left > 0; --left)
    {
        _with.Audio.PlayEvent(AudioEvents::CoinsFly);
        _with.Haptics.LightVibration();
        // The last coin carries the remainder, so that the counter rises by exactly total. With
        // 130 over 6 coins, five are worth 21 and the last 21 + 4 = 25.
        const int worth = total / coins + (left == 1 ? total % coins : 0);
        // Not awaited, so the next coin can leave while this one flies. The callback copies worth,
        // which belongs to one pass of the loop and is gone when the coin lands.
        _tasks.Start(_with.CanvasEffects.SpawnAndMoveParticle(
            coin, from, target, "", [this, worth, target] { LandCoin(worth, target); }, false));
        co_await WaitAsync(coin.timeBetweenSpawns);
    }
    // The flights aren't awaited one by one, so the end is timed by the first movement's duration
    // plus a quarter of a second. movementData needs at least one entry for this.
    co_await WaitAsync(coin.movementData[0].movementDuration + 0.25f);
}

// Adds this coin's share alone, so the shares handed out by CoinSequence have to sum to the total.
void WorldEffectSequencer::LandCoin(int worth, Engine::Vec3f place)
{
    _with.Haptics.LightHaptic();
    _with.Audio.PlayEvent(AudioEvents::CoinCollect);
    Shared::BounceRect(_with.TopAreaView.Coins->GetRectIcon().Owner(), 0.25f);
    BurstAtEnd(Effect(Shared::CanvasParticleType::Coin), place);
    _with.TopArea.AddCoins(worth);
}

Engine::Task<> WorldEffectSequencer::TextSequence(int number, float fontSize, Engine::Vec3f startPosition,
                                                  Switcher::GridColor color, int multiplier, int tickOffset)
{
    if (tickOffset > 0)
        co_await _with.Stage.Clock.DelayAsync(std::chrono::milliseconds(tickOffset));
    const Shared::CanvasMovingParticleData& effect = Effect(Shared::CanvasParticleType::CurrencyText);
    auto& text = _with.CanvasEffects.SpawnParticle(effect.mainEffect, startPosition, Order::Priority)
                     .Owner()
                     .Get<Shared::TextCanvasParticle>();
    const std::string amount = Shared::WithThousandsApart(number);
    text.SetupText(amount, amount, multiplier);
    text.SetFontType(color, fontSize);
    // The path pairs times with places: at 0 the text is at its start, and after 2 seconds it is
    // 200 units further along y.
    _tasks.Start(_with.CanvasEffects.MoveParticle(
        text, effect, {{0, startPosition}, {2, startPosition + Engine::Vec3f{0, 200, 0}}}, {}));
}

Engine::Task<> WorldEffectSequencer::TokenSequence(Engine::Ref<Engine::Rect> iconRect)
{
    // The icon's position is read after the next frame, so it is the place the icon has by then.
    // From there on target is fixed, even if the icon moves during the flight.
    co_await _with.Stage.Clock.NextFrame();
    const Shared::CanvasMovingParticleData& token = Effect(Shared::CanvasParticleType::PetToken);
    const Engine::Vec3f target = iconRect->Owner().WorldPosition();
    _with.Audio.PlayEvent(AudioEvents::PetTokenSpawn);
    BurstAtStart(token, StartPosition());
    co_await _with.CanvasEffects.SpawnAndMoveParticle(token, StartPosition(), target, "", {}, true);
    Burst(token.endEffectFront, target, Order::Front);
    // iconRect is read again here, so it has to stay valid until after the flight and not just
    // until the target is known.
    Shared::BounceRect(iconRect->Owner(), 0.25f);
    _with.Haptics.MediumHaptic();
    co_await _with.Stage.Clock.DelayAsync(100ms);
}

Engine::Task<> WorldEffectSequencer::EocTokenSequence(Engine::Ref<Engine::Rect> iconRect)
{
    co_await _with.Stage.Clock.NextFrame();
    const Shared::CanvasMovingParticleData& token = Effect(Shared::CanvasParticleType::EndOfContentReward);
    _with.Audio.PlayEvent(AudioEvents::PetTokenSpawn);
    BurstAtStart(token, StartPosition());
    co_await _with.CanvasEffects.SpawnAndMoveParticle(token, StartPosition(),
                                                      iconRect->Owner().WorldPosition(), "", {}, false);
    co_await _with.Stage.Clock.DelayAsync(100ms);
}

// Not a coroutine itself: the target is read within the call, and the effect player's task goes
// straight to the caller.
Engine::Task<> WorldEffectSequencer::GatheredLifeSequence(Engine::Vec3f startPos)
{
    const Engine::Vec3f target = _with.NavBar.GetButtonIconRect(MetaScreenId::Social).Owner().WorldPosition();
    return _with.CanvasEffects.SpawnAndMoveParticle(Effect(Shared::CanvasParticleType::GatheredLife),
                                                    startPos, target, "", {}, false);
}

Engine::Task<> WorldEffectSequencer::AvatarSequence()
{
    const Engine::Vec3f target = _with.TopAreaView.Avatar->Rect().Owner().WorldPosition();
    co_await _with.CanvasEffects.SpawnAndMoveParticle(Effect(Shared::CanvasParticleType::AvatarTargetEffect),
                                                      StartPosition(), target, "", {}, false);
    // The landing burst is borrowed from the spawn template of ForeshadowUnlockedItem, so a change
    // to that effect's data shows here and in MultiplierSequence too.
    Burst(Effect(Shared::CanvasParticleType::ForeshadowUnlockedItem).spawnEffectFront, target, Order::Front);
}

Engine::Task<> WorldEffectSequencer::MultiplierSequence(int multiplier)
{
    const Shared::CanvasMovingParticleData& effect = Effect(Shared::CanvasParticleType::Multiplier);
    const Engine::Vec3f target = _with.PlayButton.MultiParent().Owner().WorldPosition();
    _with.Audio.PlayEvent(AudioEvents::RewardMultiplierAppear);
    BurstAtStart(effect, StartPosition());
    // Spawned and moved in two steps, because the multiplier has to be set on the badge in
    // between.
    auto& badge = _with.CanvasEffects.SpawnParticle(effect.mainEffect, StartPosition(), Order::Priority)
                      .Owner()
                      .Get<Shared::MultiplierParticle>();
    badge.SetupMultiplier(multiplier);
    co_await _with.CanvasEffects.MoveParticle(
        badge, effect, {{0, StartPosition()}, {effect.movementData[0].movementDuration, target}}, {});
    Burst(Effect(Shared::CanvasParticleType::ForeshadowUnlockedItem).spawnEffectFront, target, Order::Front);
    _with.Haptics.LightVibration();
    _with.Audio.PlayEvent(AudioEvents::RewardMultiplierLand);
}

void WorldEffectSequencer::SpawnParticleOnElement(Shared::CanvasParticleType type, Engine::Vec3f position,
                                                  Shared::CanvasParticleRenderOrder frontOrder,
                                                  Shared::CanvasParticleRenderOrder backOrder)
{
    _with.CanvasEffects.SpawnAndForget(type, position, frontOrder, backOrder);
}

} // namespace Vorsk::World
