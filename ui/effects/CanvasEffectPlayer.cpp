/*
 * Spawns particles over the interface and flies them along waypoints. Spawning calls either leave
 * a particle to ForgetAsync, which removes it once it has played, or build an ActiveEffectData
 * that FlyAsync puts into _activeEffects. OnUpdate moves each flight on a little per frame, and
 * End completes its task, runs its callback and destroys its particle. DisableAllActiveEffects
 * sets _abort, after which a flight ends as soon as it is started.
 */
#include "ui/effects/CanvasEffectPlayer.h"

#include "engine/base/Guard.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

// A stretch of 1.4 seconds counts as done once more than 1.39 have passed.
constexpr float timeTolerance = 0.01f;
constexpr float driftPerSecond = 100; // speeds are given for a hundredth of a second
constexpr int last = std::numeric_limits<int>::max();

// Movement() takes size() - 1, which wraps around for an empty list, and SpawnAndMoveParticle
// reads the first entry.
void ExpectWay(const CanvasMovingParticleData& data)
{
    if (data.movementData.empty())
        throw Engine::InvalidOperationError("An effect that has no movementData cannot fly.");
}

} // namespace

// The state of one flight, shared by the list that moves it and the task that waits for it.
struct CanvasEffectPlayer::ActiveEffectData
{
    Engine::Completion<> Tsc;
    float TimeElapsed = 0; // since the last waypoint
    Engine::Ref<CanvasParticle> Particle;
    std::size_t ActiveWaypoint = 0; // from which it flies
    std::vector<Waypoint> WayPoints;
    std::vector<ParticleMovementData> MovementData;
    CanvasEffectPlayer::Callback Callback;
    float RandomOffsetQuotient = 0;
    Engine::Vec3f RandomOffset;
    bool PauseBetweenWaypoints = false;
    bool WaypointPassed = false;
    float PauseDuration = 0;
    // Not set back at a waypoint, which is why a later one brings no second rest.
    float PauseElapsed = 0;
    float PauseQuotient = 0;
    bool HasVelocity = false;
    Engine::Vec2f Velocity;
    // Where the drift alone would have taken it, without the pull to the target.
    Engine::Vec2f ModifiedPosition;
    // Drawn once per flight, so each frame asks the attractor with the same number.
    float Random = 0;
    Engine::ValueRange Attractor;
    // Empty for a fixed target.
    Engine::Ref<Engine::Rect> TargetRect;

    const ParticleMovementData& Movement() const
    {
        // Stretches beyond the list reuse its last entry: with two entries, stretch 3 takes min(3,
        // 1), so entry 1.
        return MovementData[std::min(ActiveWaypoint, MovementData.size() - 1)];
    }
    // With three waypoints this is true from index 1 on, as 1 + 2 >= 3. Adding avoids size() - 2,
    // which would wrap for a short list.
    bool IsOnLastStretch() const { return ActiveWaypoint + 2 >= WayPoints.size(); }
    // It rests once, at least for a frame.
    bool Rests(float progress, float deltaTime);
    void Place(float progress, float deltaTime);
};

bool CanvasEffectPlayer::ActiveEffectData::Rests(float progress, float deltaTime)
{
    // Between waypoints the passed flag starts the rest, and PauseQuotient has no say. For a pause
    // of 0.5 and frames of 0.2 seconds, three calls rest, at 0.2, 0.4 and 0.6; the fourth finds
    // 0.6 above 0.5 and flies on.
    if (PauseElapsed > PauseDuration || !(PauseBetweenWaypoints ? WaypointPassed : progress >= PauseQuotient))
        return false;
    PauseElapsed += deltaTime;
    if (PauseElapsed >= PauseDuration)
        WaypointPassed = false;
    return true;
}

void CanvasEffectPlayer::ActiveEffectData::Place(float progress, float deltaTime)
{
    // A reference on purpose: the drift at the end of this method moves the stored waypoint, and
    // the next frames start from there.
    Engine::Vec3f& start = WayPoints[ActiveWaypoint].position;
    const Engine::Vec3f target = WayPoints[ActiveWaypoint + 1].position;
    if (HasVelocity)
    {
        ModifiedPosition = ModifiedPosition + Velocity * (deltaTime * driftPerSecond);
        const float pull = Attractor.At(TimeElapsed / Movement().movementDuration, Random);
        // The pull blends from the drifting place to the target. Drifted to 40 with a target of
        // 100, a pull of 0.25 gives 55; a pull of 1 lands on the target however far it has
        // drifted.
        Particle->SetPosition({ModifiedPosition.x + (target.x - ModifiedPosition.x) * pull,
                               ModifiedPosition.y + (target.y - ModifiedPosition.y) * pull, target.z * pull});
        return;
    }
    // Asked anew each frame, so the flight follows a target that moves.
    const Engine::Vec3f end = TargetRect ? TargetRect->Owner().WorldPosition() : target;
    Particle->SetPosition({start.x + (end.x - start.x) * Movement().movementX.At(progress),
                           start.y + (end.y - start.y) * Movement().movementY.At(progress), 0});
    // An offset of 0.5 moves the start by 1 in a frame of 0.02 seconds, and shows from the next
    // frame on.
    if (!TargetRect && RandomOffsetQuotient != 0 && progress < RandomOffsetQuotient)
        start = start + RandomOffset * (deltaTime * driftPerSecond);
}

// Null when the type has no entry, so callers have to test the result.
const CanvasMovingParticleData* CanvasEffectPlayer::GetParticleData(CanvasParticleType particleType) const
{
    const auto found = _vfxDictionary.find(particleType);
    return found == _vfxDictionary.end() ? nullptr : &found->second;
}

float CanvasEffectPlayer::Between(Engine::Vec2f range) const
{
    // A sample of 0.25 in the range 2 to 6 gives 3.
    return range.x + (range.y - range.x) * static_cast<float>(_random->Sample());
}

CanvasParticle& CanvasEffectPlayer::Spawn(const ParticleTemplate& particle, Engine::Object& layer)
{
    auto& spawned = Stage().Instantiate(particle, layer).Get<CanvasParticle>();
    // Done again after each spawn, since a new particle may have been added behind it among the
    // same siblings.
    if (_priority)
        _priority->SetSiblingIndex(last);
    return spawned;
}

CanvasParticle& CanvasEffectPlayer::SpawnParticle(const ParticleTemplate& particle,
                                                  Engine::Vec3f startPosition,
                                                  CanvasParticleRenderOrder order)
{
    Engine::Object& layer = order == CanvasParticleRenderOrder::Front  ? _canvasFront->Owner()
                            : order == CanvasParticleRenderOrder::Back ? _canvasBack->Owner()
                                                                       : *_priority;
    CanvasParticle& spawned = Spawn(particle, layer);
    spawned.SetPosition(startPosition);
    return spawned;
}

CanvasParticle& CanvasEffectPlayer::SpawnTakeover(const ParticleTemplate& particle)
{
    return Spawn(particle, _canvasFront->Owner());
}

void CanvasEffectPlayer::SpawnAndForget(const ParticleTemplate& particle, Engine::Vec3f startPosition,
                                        CanvasParticleRenderOrder order)
{
    Start(ForgetAsync(SpawnParticle(particle, startPosition, order)));
}

void CanvasEffectPlayer::SpawnAndForget(CanvasParticleType particleType, Engine::Vec3f startPosition,
                                        CanvasParticleRenderOrder frontOrder,
                                        CanvasParticleRenderOrder backOrder)
{
    // The type must have an entry here, unlike in GetParticleData.
    const CanvasMovingParticleData& data = _vfxDictionary.at(particleType);
    if (data.mainEffect)
        SpawnAndForget(data.mainEffect, startPosition, frontOrder);
    if (data.mainEffectBack)
        SpawnAndForget(data.mainEffectBack, startPosition, backOrder);
}

Engine::Task<> CanvasEffectPlayer::ForgetAsync(Engine::Ref<CanvasParticle> particle)
{
    // Waits a frame before it first asks, so a particle is not removed in the frame that spawned
    // it. The Ref is tested after each wait, because others may destroy the particle meanwhile.
    do
        co_await Clock().NextFrame();
    while (particle && particle->IsPlaying());
    if (particle)
        particle->Owner().Destroy();
}

CanvasParticle& CanvasEffectPlayer::SpawnFlying(const CanvasMovingParticleData& data, Engine::Object& layer,
                                                Engine::Vec3f start, Engine::Vec3f end,
                                                const std::string& text)
{
    // Checked before anything is spawned, so an error leaves no particle behind.
    ExpectWay(data);
    CanvasParticle& particle = Spawn(data.mainEffect, layer);
    particle.SetPosition(start);
    if (data.HasText)
        particle.SetupText(text, "", 1);
    if (data.HasAnimationClip)
        particle.PlayAnimationClip({});
    // The direction is turned so that its x is not above 0, and the flag tells which way it goes.
    // From x 100 to 300 it passes -200 and false.
    if (data.OrientTowardsTarget)
        particle.SetRotation(end.x <= start.x ? end - start : start - end, end.x <= start.x);
    return particle;
}

std::shared_ptr<CanvasEffectPlayer::ActiveEffectData>
CanvasEffectPlayer::Prepare(CanvasParticle& particle, const CanvasMovingParticleData& data,
                            std::vector<Waypoint> wayPoints, Callback callback) const
{
    // Needed again for MoveParticle, which does not come through SpawnFlying.
    ExpectWay(data);
    auto effect = std::make_shared<ActiveEffectData>();
    effect->Particle = particle;
    effect->WayPoints = std::move(wayPoints);
    effect->MovementData = data.movementData;
    effect->Callback = std::move(callback);
    effect->RandomOffsetQuotient = data.randomQuotient;
    // The random values are drawn here once and hold for the whole flight.
    effect->RandomOffset = {Between(data.randomOffsetX), Between(data.randomOffsetY), 0};
    effect->PauseQuotient = data.pauseQuotient;
    effect->PauseDuration = Between(data.pauseDuration);
    effect->PauseBetweenWaypoints = data.PauseBetweenWaypoints;
    return effect;
}

Engine::Task<> CanvasEffectPlayer::SpawnAndMoveParticle(const CanvasMovingParticleData& particleData,
                                                        Engine::Vec3f startPosition,
                                                        Engine::Vec3f endPosition, const std::string& text,
                                                        Callback callback, bool priority)
{
    CanvasParticle& particle = SpawnFlying(particleData, priority ? *_priority : _canvasFront->Owner(),
                                           startPosition, endPosition, text);
    // The duration of the first waypoint is not read, as Move looks at the one ahead.
    const auto effect =
        Prepare(particle, particleData,
                {{0, startPosition}, {particleData.movementData[0].movementDuration, endPosition}},
                std::move(callback));
    // Set here and not in Prepare, so flights from MoveParticle follow their curves even if the
    // data has a velocity.
    effect->HasVelocity = particleData.hasVelocity;
    effect->Velocity = {Between({-particleData.velocity, particleData.velocity}),
                        Between({-particleData.velocity, particleData.velocity})};
    effect->ModifiedPosition = {startPosition.x, startPosition.y};
    effect->Attractor = particleData.attractor;
    effect->Random = Between({0, 1});
    return FlyAsync(effect);
}

Engine::Task<> CanvasEffectPlayer::SpawnAndMoveParticle(const CanvasMovingParticleData& particleData,
                                                        Engine::Vec3f startPosition, Engine::Rect& targetRect,
                                                        const std::string& text, Callback callback)
{
    const Engine::Ref<Engine::Rect> target = targetRect;
    Engine::Task<> flight = SpawnAndMoveParticle(
        particleData, startPosition, targetRect.Owner().WorldPosition(), text, std::move(callback), false);
    // FlyAsync has just appended this flight, so it is the last one. After an abort nothing was
    // appended and there is no entry to change.
    if (!_abort)
        _activeEffects.back()->TargetRect = target;
    return flight;
}

// Needs at least two waypoints, and a duration above 0 for each after the first, because Move
// divides by it.
Engine::Task<> CanvasEffectPlayer::MoveParticle(CanvasParticle& particle,
                                                const CanvasMovingParticleData& particleData,
                                                std::vector<Waypoint> wayPoints, Callback callback)
{
    return FlyAsync(Prepare(particle, particleData, std::move(wayPoints), std::move(callback)));
}

Engine::Task<> CanvasEffectPlayer::FlyAsync(std::shared_ptr<ActiveEffectData> effect)
{
    // Runs within the call and not in a coroutine, so the flight is in the list before the caller
    // gets its task.
    if (_abort)
        End(*effect);
    else
        _activeEffects.push_back(effect);
    return Run(WaitAsync(std::move(effect)));
}

// Holds the effect by value, which keeps Tsc alive after OnUpdate has dropped the flight from the
// list.
Engine::Task<> CanvasEffectPlayer::WaitAsync(std::shared_ptr<ActiveEffectData> effect)
{
    co_await effect->Tsc;
}

void CanvasEffectPlayer::OnUpdate()
{
    const float deltaTime = Clock().DeltaSeconds();
    // Callbacks may start flights, and may end all of them.
    for (std::size_t index = _activeEffects.size(); index-- > 0 && !_abort;)
    {
        const std::shared_ptr<ActiveEffectData> effect = _activeEffects[index];
        // A flight whose particle is gone ends as well, so its task does not wait forever.
        if (effect->Particle && !Move(*effect, deltaTime))
            continue;
        // Erased before End, so a callback that calls DisableAllActiveEffects does not end this
        // flight twice.
        _activeEffects.erase(_activeEffects.begin() + static_cast<std::ptrdiff_t>(index));
        End(*effect);
    }
}

// True once the flight is over. While it rests, TimeElapsed stands still, so the way goes on from
// the same point afterwards.
bool CanvasEffectPlayer::Move(ActiveEffectData& effect, float deltaTime)
{
    const float duration = effect.WayPoints[effect.ActiveWaypoint + 1].duration;
    const float progress = (effect.TimeElapsed + deltaTime) / duration;
    if (effect.Rests(progress, deltaTime))
        return false;
    effect.TimeElapsed += deltaTime;
    effect.Place(progress, deltaTime);
    if (effect.IsOnLastStretch())
        return effect.Movement().movementDuration - effect.TimeElapsed < timeTolerance;
    if (duration - effect.TimeElapsed < timeTolerance)
    {
        effect.WaypointPassed = true;
        // The next stretch counts from 0: with durations 0, 1 and 2, the third waypoint is flown
        // to with progress measured against 2.
        effect.TimeElapsed = 0;
        ++effect.ActiveWaypoint;
    }
    return false;
}

void CanvasEffectPlayer::End(ActiveEffectData& effect)
{
    // The task completes before the callback runs, and the particle is destroyed after both.
    effect.Tsc.Complete();
    if (effect.Callback)
        Engine::Guard(effect.Callback); // the others end, too
    if (effect.Particle)
        effect.Particle->Owner().Destroy();
}

void CanvasEffectPlayer::DisableAllActiveEffects()
{
    // Set first, so a flight that a callback starts below ends at once and does not join the list.
    _abort = true;
    // The list is emptied before the first End, so a nested call finds nothing left to end. The
    // newest flight ends first.
    for (auto effects = std::exchange(_activeEffects, {}); !effects.empty(); effects.pop_back())
        End(*effects.back());
}

} // namespace Vorsk::Shared
