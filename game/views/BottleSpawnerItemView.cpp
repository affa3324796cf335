/*
 * Shows how full the spawner is and throws its bottles across the board. Hits and state events
 * choose which picture is visible, and the two spawn events send a borrowed particle from one cell
 * to another, either in an arc with turns or in a straight line. Both ways end in Land, which
 * gives the particle back one tick after the flight.
 */
#include "game/views/BottleSpawnerItemView.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "game/views/VorskParticle.h"
#include "switcher/items/BottleSpawnerGridItem.h"

#include <cmath>
#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

constexpr float throwHeight = 1.5f;
constexpr float throwPunch = 0.18f;
constexpr float throwSeconds = 0.3f;

} // namespace

void BottleSpawnerItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                       bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& spawner = dynamic_cast<Switcher::BottleSpawnerGridItem&>(item);
    _spawner = &spawner;
    ShowHealth(spawner.Health);
    Listen(spawner.OnHit, [this] { OnHit(); });
    // This event and the next show the picture for 0, whatever Health holds at that moment.
    Listen(spawner.OnStateFlip, [this] { ShowHealth(0); });
    Listen(spawner.OnStateSet, [this] { ShowHealth(0); });
    Listen(spawner.OnSpawnBottle,
           [this](GridCoordinate from, GridCoordinate to, int ticks) { OnSpawnBottle(from, to, ticks); });
    Listen(spawner.OnSpawnBottleSnap,
           [this](GridCoordinate from, GridCoordinate to, int ticks) { OnSpawnBottleSnap(from, to, ticks); });
}

// Makes visible the one picture whose index equals the health: 2 shows HealthStates[2] and hides
// the rest. A health beyond the list hides them all.
void BottleSpawnerItemView::ShowHealth(int health) const
{
    for (std::size_t state = 0; state < HealthStates.size(); ++state)
        HealthStates[state]->SetActive(static_cast<int>(state) == health);
}

void BottleSpawnerItemView::OnHit()
{
    FeelHit();
    PlaySound(Audio::AudioEvents::BlockerHit);
    ShowHealth(_spawner->Health);
    ShowEffect(ParticleView::MilkSplashEffect, Owner().WorldPosition());
}

void BottleSpawnerItemView::OnSpawnBottle(GridCoordinate from, GridCoordinate to, int ticks)
{
    if (ticks == 0) // it has only been aimed
        return;
    // Earlier tweens are finished first, so that a punch does not start from a scale that is still
    // being changed.
    Engine::FinishTweens(*ViewTransform);
    Engine::PunchScale(*ViewTransform, {-throwPunch, throwPunch, 0}, throwSeconds, 6, 0.5f);
    const Engine::Ref<VorskParticle> bottle = MakeBottle(from);
    if (!bottle)
        return;
    const float seconds = SecondsOf(ticks);
    const auto distance = static_cast<float>(from.DistanceTo(to));
    // Whole turns leave the bottle upright when it lands: 1.7 on the curve becomes 2, a turn of
    // 720 degrees.
    const float turns = std::nearbyint(EndRotationCurve.At(distance));
    Engine::Object& object = bottle->Owner();
    Engine::RotateBy(object, {0, 0, 1}, (to.X < from.X ? 360.0f : -360.0f) * turns, seconds)
        .Ease(Engine::Ease::InQuad);
    // On a Zandor board, which is turned upside down, the height is negated so that the arc still
    // rises on the screen.
    Land(*bottle, Engine::JumpTo(object, GridView().Layout().GetLocalPosition(to),
                                 GridView().IsZandor() ? -throwHeight : throwHeight, 1, seconds)
                      .Ease(Engine::Ease::InSine));
}

void BottleSpawnerItemView::OnSpawnBottleSnap(GridCoordinate from, GridCoordinate to, int ticks)
{
    if (ticks == 0)
        return;
    if (const Engine::Ref<VorskParticle> bottle = MakeBottle(from))
        Land(*bottle,
             Engine::MoveTo(bottle->Owner(), GridView().Layout().GetLocalPosition(to), SecondsOf(ticks)));
}

// The bottle that stays comes with the next tick. Until then the piece below must not be seen again.
void BottleSpawnerItemView::Land(VorskParticle& bottle, Engine::Tween flight) const
{
    Engine::Sequence(bottle.Owner())
        .Then(std::move(flight))
        .Wait(SecondsOf(1))
        .Call([&bottle, &effects = Container().VfxFactory] { effects.ReturnParticleSystem(bottle); })
        .Play();
}

Engine::Ref<VorskParticle> BottleSpawnerItemView::MakeBottle(GridCoordinate from)
{
    // The bottle starts at a world position but hangs under ItemsTransform, in whose space the
    // flights' local targets are read.
    return Container().VfxFactory.CreateAndForget(ParticleView::MilkBottleSpawn,
                                                  GridView().TransformSwitcherCoordToWorld(from),
                                                  *GridView().ItemsTransform);
}

} // namespace Vorsk::Game
