/*
 * Plays the movements of a booster used in mid-level: a hammer blow, a rocket that waits at its
 * starting place, or a spinning shuffle sign. One entry picks the movement by the booster's type,
 * and each takes its places on the board and its effects from the shared container. The hammer and
 * the sign are scene objects, switched on at the start and off at the end by a coroutine or its
 * last tween. The rocket is a pooled effect, held from ShowRocket until LaunchRocket gives it
 * back. The durations are written here and not read from the level, so both must be changed
 * together.
 */
#include "game/views/SwitcherInGameBoosterView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioEvents.h"
#include "core/audio/AudioService.h"
#include "engine/base/Errors.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/LineblastParticle.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/simulation/InGameBoosterHandle.h"

#include <algorithm>
#include <chrono>

namespace Vorsk::Game
{

namespace
{

using namespace std::chrono_literals;
using Switcher::GridCoordinate;
using Switcher::InGameBoosterTypes;

constexpr float travelSeconds = 0.2f;
// In world units: the hammer comes from this far below its cell, and goes back there.
constexpr float hiddenDistance = 5;
constexpr float raisedAngle = -55;
constexpr float appearanceSeconds = 0.2f;
constexpr float drawnBack = 0.35f; // cells

} // namespace

void SwitcherInGameBoosterView::InGameBoosterActivated(const SharedViewContainer& container,
                                                       InGameBoosterTypes booster, GridCoordinate cell)
{
    switch (booster)
    {
    case InGameBoosterTypes::Whack:
        // Ended before the new start, so that two sequences never turn the one hammer at the same
        // time.
        _whack.End();
        return _whack.Start(WhackSequenceAsync(container, cell));
    case InGameBoosterTypes::Horizontal:
    case InGameBoosterTypes::Vertical:
        return ShowRocket(container, cell, booster == InGameBoosterTypes::Horizontal);
    case InGameBoosterTypes::Shuffle:
        return Start(ShuffleSequenceAsync(container));
    case InGameBoosterTypes::None:
        break;
    }
    throw Engine::ArgumentError("There is no such booster.");
}

// The level hits the cell half a second after its start.
Engine::Task<> SwitcherInGameBoosterView::WhackSequenceAsync(const SharedViewContainer& container,
                                                             GridCoordinate cell)
{
    container.Audio.PlayEvent(Audio::AudioEvents::IngameHammerStart);
    const Engine::Vec3f place = container.GridView.TransformSwitcherCoordToWorld(cell);
    const Engine::Vec3f below = place - Engine::Vec3f{0, hiddenDistance, 0};
    // Its handle points to the middle of the board, so that it fits on the screen.
    const float side = place.x > container.GridView.MiddleInWorld().x ? -1 : 1;
    // The drop at the end of a blow is not awaited and may still be running here. Its completion
    // would hide the hammer in the middle of this blow.
    Engine::KillTweens(*Hammer);
    Hammer->SetActive(true);
    Hammer->SetWorldPosition(below);
    Hammer->LocalScale.x = side;
    Hammer->LocalRotation = {};
    // Not awaited: the rise takes 0.2 s beside the 0.38 s of the swing back, so the hammer is at
    // the cell before it strikes.
    Engine::MoveWorldTo(*Hammer, place, travelSeconds);
    co_await Engine::RotateTo(*Hammer, {0, 0, side * raisedAngle}, 0.38f);
    // The blow falls after 0.38 + 0.1 = 0.48 s, close to the level's half second. Right of the
    // middle, side is -1, so the hammer turns to 55 and then to -20 degrees, mirrored like its
    // scale.
    co_await Engine::RotateTo(*Hammer, {0, 0, side * 20}, 0.1f).Ease(Engine::Ease::InCubic);

    container.Haptics.MediumHaptic();
    container.ScreenShake.HammerShake();
    container.RippleController.AddHammerRipplePoint(cell);
    container.Audio.PlayEvent(Audio::AudioEvents::InGameBoosterHammer);
    container.VfxFactory.CreateAndForget(ParticleView::MissileTargetHit, place,
                                         *container.GridView.ItemsTransform);

    co_await Engine::RotateTo(*Hammer, {}, 0.3f);
    Engine::MoveWorldTo(*Hammer, below, travelSeconds).OnComplete([this] { Hammer->SetActive(false); });
}

// The rocket is there from the tap on, at the edge of the screen. It draws back until the level fires it.
void SwitcherInGameBoosterView::ShowRocket(const SharedViewContainer& container, GridCoordinate cell,
                                           bool isHorizontal)
{
    // A rocket that still waits goes back first, since _rocket can hold only one.
    LaunchRocket(container);
    _rocket = container.VfxFactory.CreateParticleSystem(ParticleView::InGameVerticalBoosterEmptry);
    if (!_rocket)
        return;
    Engine::Object& object = _rocket->Owner();
    object.SetParent(Owner(), Engine::Keep::Local);
    const float size = container.GridView.Layout().CellSize;
    const Engine::Vec2f direction = isHorizontal ? Engine::Vec2f{1, 0} : Engine::Vec2f{0, 1};
    dynamic_cast<LineblastParticle&>(*_rocket).PointTo(direction);
    Engine::Vec3f start = container.GridView.TransformSwitcherCoordToWorld(cell);
    const Engine::Camera& camera = *container.GridView.Camera;
    // Keeps the rocket half a cell inside the left edge, counted from x = 0. With a camera size of
    // 8, an aspect of 0.5 and cells of 1, x is at least 0.5 - 4 = -3.5.
    start.x = std::max(start.x, size / 2 - camera.Size * camera.Aspect());
    object.SetWorldPosition(start);
    object.LocalScale = {};
    Engine::ScaleTo(object, {size, size, 1}, appearanceSeconds).Ease(Engine::Ease::OutBack);
    const Engine::Vec2f back = direction * (drawnBack * size);
    // The pull back begins when the rocket has grown, and the growing time is taken off its
    // length: 0.2 + 0.45 = 0.65 s for a horizontal one, 0.2 + 0.3 = 0.5 s for a vertical one.
    Engine::MoveWorldTo(object, start - Engine::Vec3f{back.x, back.y, 0},
                        (isHorizontal ? 0.65f : 0.5f) - appearanceSeconds)
        .After(appearanceSeconds);
}

void SwitcherInGameBoosterView::LaunchRocket(const SharedViewContainer& container)
{
    if (!_rocket)
        return;
    // The object goes back to a pool, where a tween still running would move it for its next user.
    Engine::KillTweens(_rocket->Owner());
    container.VfxFactory.ReturnParticleSystem(*_rocket);
    _rocket = {};
}

Engine::Task<> SwitcherInGameBoosterView::ShuffleSequenceAsync(const SharedViewContainer& container)
{
    ShuffleAnimation->SetActive(true);
    ShuffleAnimation->SetWorldPosition(container.GridView.MiddleInWorld());
    ShuffleAnimation->LocalScale = {0.2f, 0.2f, 1};
    Engine::ScaleTo(*ShuffleAnimation, 1, 0.3f).Ease(Engine::Ease::OutBack);
    // One and a half turns in one second. The shrinking starts at 0.8 s and takes 0.2 s, so both
    // end with the delay below.
    Engine::RotateBy(*ShuffleAnimation, {0, 0, 1}, -540, 1).Ease(Engine::Ease::InOutCubic);
    Engine::ScaleTo(*ShuffleAnimation, 0, 0.2f).After(0.8f).Ease(Engine::Ease::InBack);
    co_await Clock().DelayAsync(1s); // then the level mixes the board
    container.Haptics.MediumHaptic();
    ShuffleAnimation->SetActive(false);
}

} // namespace Vorsk::Game
