/*
 * Flies a missile from its cell to a target that may move meanwhile. TakeOff lifts it and starts
 * its trail and sounds; a move event then sets the target with Aim and builds a cubic curve, which
 * Fly stores and OnAnimate follows frame by frame. While it flies, FollowTarget drags the end of
 * the curve after the target. Tweens handle only the take-off; from Fly on, OnAnimate alone sets
 * the position, and Kill ends the loop sound and gives back the trail.
 */
#include "game/views/MissileGridItemView.h"

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/RippleController.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/TileHighlighter.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;
using Switcher::GridItemType;

constexpr float flyingScale = 1.4f;
constexpr float flyingDepth = -1;
constexpr int flyingOrder = 25; // above rockets and sparks
constexpr float shadowSeconds = 0.55f;
constexpr float turnsOfPropeller = 45; // radians a second
constexpr float lean = 14;             // degrees, at most, into the flight
constexpr float leanBySpeed = 3;

constexpr float pushSeconds = 0.3f; // of what stands around its target
constexpr float push = 0.24f;

Engine::Vec2f Flat(Engine::Vec3f point)
{
    return {point.x, point.y};
}

// Cubic Bezier curve: t 0 gives the first point, t 1 the last. The two in the middle only pull; at
// t 0.5 the weights are 1/8, 3/8, 3/8 and 1/8.
Engine::Vec2f PointOn(const std::array<Engine::Vec2f, 4>& way, float t)
{
    const float rest = 1 - t;
    return way[0] * (rest * rest * rest) + way[1] * (3 * rest * rest * t) + way[2] * (3 * rest * t * t) +
           way[3] * (t * t * t);
}

} // namespace

void MissileGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim)
{
    PowerUpGridItemView::Initialize(item, container, fromSim);
    auto& missile = dynamic_cast<Switcher::MissileGridItem&>(item);
    Listen(missile.StartTakeOffAnimationOnly, [this] { _isSpinning = true; });
    Listen(missile.MissileComboCreated, [this](GridItemType carried) { ShowCargo(carried); });
    Listen(missile.StartMove, [this](GridCoordinate cell) { TakeOff(cell); });
    // Aim has to come before Destination, which prefers the place of the current target and uses
    // the cell only if there is none.
    Listen(missile.MissileMoveTo,
           [this](int ticks, GridItem* target, GridCoordinate cell)
           {
               Aim(target);
               FlyTo(ticks, Destination(cell));
           });
    Listen(missile.MissileRedirectMoveTo,
           [this](int ticks, GridItem* target, GridCoordinate cell, GridCoordinate previous)
           {
               Aim(target);
               Redirect(ticks, cell, previous);
           });
    Listen(missile.PetMissileMoveTo,
           [this](int ticks, Switcher::ZandorItem* target, GridCoordinate cell)
           {
               Aim(nullptr, target);
               FlyTo(ticks, TargetPlace().value_or(Flat(GridView().TransformPetCoordToWorld(cell))));
           });
    Listen(missile.MissileTargetHit,
           [this](GridCoordinate cell)
           {
               ShowEffect(ParticleView::MissileTargetHit, Owner().WorldPosition());
               Container().RippleController.Add({cell, 1, 2, pushSeconds, push});
           });
    Listen(missile.PetMissileTargetHit,
           [this] { ShowEffect(ParticleView::PetLineblastImpact, Owner().WorldPosition()); });
    Listen(missile.Celebrate,
           [this](bool)
           {
               Container().Haptics.LightHaptic();
               ShowEffect(ParticleView::MissileCelebrateEffect, Owner().WorldPosition());
               Kill();
           });
}

// The loop sound and the trail were started in TakeOff and have no end of their own here, so both
// are stopped before the base class finishes the view.
void MissileGridItemView::Kill()
{
    PlaySound(Audio::AudioEvents::MissileEnd);
    StopSound(Audio::AudioEvents::MissileLoop);
    Return(_trail);
    PowerUpGridItemView::Kill();
}

void MissileGridItemView::ShowCargo(GridItemType type) const
{
    Container().Haptics.LightVibration();
    ComboGlow->SetActive(true);
    Bomb->SetActive(type == GridItemType::Bomb);
    Horizontal->SetActive(type == GridItemType::LineblastHorizontal);
    Vertical->SetActive(type == GridItemType::LineblastVertical);
}

void MissileGridItemView::TakeOff(GridCoordinate cell)
{
    StopEffects();
    DisableUpdate = true;
    _isSpinning = true;
    Container().Haptics.LightVibration();
    PlaySound(Audio::AudioEvents::MissileStart);
    PlaySound(Audio::AudioEvents::MissileLoop);
    // OnAnimate turns the propeller through its scale from now on, and a running clip could
    // overwrite that.
    Propeller->Get<Engine::ClipPlayer>().Stop();
    Lift();
    // Adds to the order instead of setting it, so the pictures keep their order among themselves.
    for (Engine::SpriteRenderer* picture : ViewTransform->AllInTree<Engine::SpriteRenderer>())
        picture->SortingOrder += flyingOrder;
    ShowEffect(ParticleView::MissileTakeOffEffect, Owner().WorldPosition());
    _trail = Attach(ParticleView::MissileTrail);

    const float seconds = SecondsOf(GridView().Simulation().GetSettings().MissileStartDurationTicks);
    Engine::ScaleTo(*ViewTransform, flyingScale, seconds);
    Engine::Object& shadow = Shadow->Owner();
    Engine::ScaleTo(shadow, 0.65f, shadowSeconds);
    Engine::MoveTo(shadow, {0.45f, -0.75f, 0}, shadowSeconds);
    // Without a cell it only rises on the spot, with no sideways move and no lit tiles.
    if (!cell.HasValue())
        return;

    // Drifts towards one of the eight neighbours of the cell during the take-off. Fly breaks this
    // move off if it is still running.
    const GridCoordinate side = cell.GetRandomAdjacentCoord(Core::PickIndex(Container().Random, 8));
    Engine::MoveTo(Owner(), GridView().Layout().GetLocalPosition(side), seconds);
    for (const GridCoordinate lit : {cell, cell.Up(), cell.Down(), cell.Left(), cell.Right()})
        Container().Highlighter.PlayHighlight(lit);
}

// Replaces both targets at once, so that the one of an earlier flight cannot go on steering. A
// target without a view counts as none.
void MissileGridItemView::Aim(const GridItem* target, const Switcher::ZandorItem* petTarget)
{
    _target = target ? GridView().Views.GetGridItemView(*target) : nullptr;
    _petTarget = petTarget;
}

std::optional<Engine::Vec2f> MissileGridItemView::TargetPlace() const
{
    std::optional<Engine::Vec3f> place;
    if (_target)
        place = _target->MissileTargetPos();
    else if (_petTarget)
        place = GridView().PetMissileTargetPos.Ask(*_petTarget);
    return place ? std::optional(Flat(*place)) : std::nullopt;
}

void MissileGridItemView::FollowTarget()
{
    const auto place = TargetPlace();
    if (!place)
        return;
    // A mole may be elsewhere at once. The missile is there by the end, without a jump.
    const float seconds = Clock().DeltaSeconds();
    // Closes the share of the gap that this frame has of the time left: with 0.5 seconds left and
    // a frame of 0.1, a fifth. In the last frame the share is 1. The max keeps it from exceeding 1
    // and from dividing by zero.
    const Engine::Vec2f moved = (*place - _way[3]) * (seconds / std::max(_duration - _time, seconds));
    // The control point before the end moves along, so the missile still arrives from the same
    // direction.
    _way[2] += moved;
    _way[3] += moved;
}

void MissileGridItemView::FlyTo(int ticks, Engine::Vec2f end)
{
    const Engine::Vec2f start = Flat(Owner().WorldPosition());
    const Engine::Vec2f bend = BendingPoint(start, end);
    // Writes a curve with one bending point as a cubic one, by putting both inner points two
    // thirds of the way to it. On one axis, start 0, bend 3 and end 6 give 2 and 4.
    Fly({start, start + (bend - start) * (2.0f / 3), end + (bend - end) * (2.0f / 3), end}, ticks);
}

// It leaves towards its old destination.
void MissileGridItemView::Redirect(int ticks, GridCoordinate cell, GridCoordinate previous)
{
    const Engine::Vec2f start = Flat(Owner().WorldPosition());
    const Engine::Vec2f end = Destination(cell);
    // The old destination as second point sets the direction at the start, so the turn has no kink
    // at first and bends over to the new end.
    Fly({start, Flat(GridView().TransformSwitcherCoordToWorld(previous)), BendingPoint(start, end), end},
        ticks);
}

void MissileGridItemView::Fly(Curve way, int ticks)
{
    _way = way;
    // Read before _isFlying is set: false for the first flight, true for each one that replaces
    // it.
    _isRedirected = _isFlying;
    _isFlying = true;
    _time = 0;
    _duration = SecondsOf(ticks);
    // Ends the sideways move of TakeOff, which would otherwise compete with OnAnimate for the
    // position.
    Engine::KillTweens(Owner());
}

Engine::Vec2f MissileGridItemView::Destination(GridCoordinate cell) const
{
    return TargetPlace().value_or(Flat(GridView().TransformSwitcherCoordToWorld(cell)));
}

Engine::Vec2f MissileGridItemView::BendingPoint(Engine::Vec2f start, Engine::Vec2f end) const
{
    const auto offset = [this]
    {
        // Maps a sample from 0 to 1 onto plus or minus the setting: 0.75 with a setting of 2 gives
        // 1. It is called twice, so x and y stray independently.
        return static_cast<float>(Container().Random.Sample() * 2 - 1) *
               static_cast<float>(GridView().Simulation().GetSettings().MissileBezierMovementOffset);
    };
    return start + (end - start) * 0.5f + Engine::Vec2f{offset(), offset()};
}

void MissileGridItemView::OnAnimate()
{
    const float seconds = Clock().DeltaSeconds();
    // The cosine squeezes and mirrors the width, which looks like a turn about the upright axis,
    // about seven times a second.
    if (_isSpinning)
        Propeller->LocalScale.x = std::cos(_spin += turnsOfPropeller * seconds);
    // The time of the frame is a divisor below, so a frame without time must not get past here.
    if (!_isFlying || seconds <= 0)
        return;
    // Runs before _time advances, so that the time left still includes this frame. At the end of
    // the curve _isFlying stays set, and the missile keeps to its target.
    FollowTarget();
    _time = std::min(_time + seconds, _duration);
    // A flight of no length is at its end at once.
    const float progress = _duration > 0 ? _time / _duration : 1;
    // Takes off gently and strikes at full speed. One that turns keeps its speed.
    const float eased = _isRedirected ? progress : Engine::EaseAt(Engine::Ease::InSine, progress);
    // Read before the position is set, since the lean comes from the distance really covered.
    const Engine::Vec2f before = Flat(Owner().WorldPosition());
    const Engine::Vec2f now = PointOn(_way, eased);
    Owner().SetWorldPosition({now.x, now.y, flyingDepth});
    // Leans by 3 degrees for each unit a second: 3 units a second to the right give -9 degrees, 5
    // would give -15 and are held at -14.
    ViewTransform->LocalRotation.z = std::clamp((before.x - now.x) / seconds * leanBySpeed, -lean, lean);
}

} // namespace Vorsk::Game
