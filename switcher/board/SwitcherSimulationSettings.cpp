/*
 * Turns the tuning values of the content into the settings that the simulation reads, and throws
 * an ArgumentError for values it can't work with. The length of a tick is set first, since every
 * conversion of a duration and every speed limit depends on it. CreateDefault goes through the
 * same checks and then sets two fields directly.
 */
#include "switcher/board/SwitcherSimulationSettings.h"

#include "engine/base/Errors.h"

#include <cmath>
#include <string>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

void Require(bool condition, const std::string& field, const char* problem)
{
    if (!condition)
        throw Engine::ArgumentError(field + ": " + problem, field);
}

} // namespace

// At 30 ticks a second FixedDeltaTime is about 0.033 seconds. The rate itself is checked at the
// start of the body.
SwitcherSimulationSettings::SwitcherSimulationSettings(const SwitcherSimulationValues& values)
    : FixedDeltaTime(1.0f / static_cast<float>(values.simulationHz))
    , Gravity(values.gravity)
    , GravityFactor(values.gravityFactor)
    , MaxVelocity(values.maxVelocity)
    , MaxSlideVelocity(values.maxSlideVelocity)
    , SnapThreshold(values.snapThreshold)
    , LineblastVelocity(values.lineblastVelocity)
    , LineblastVelocityVerticalBooster(values.lineblastVelocityVerticalBooster)
    , LineblastVelocityHorizontalBooster(values.lineblastVelocityHorizontalBooster)
    , LineblastTicksPerStep(values.lineblastTicksPerStep)
    , HintSystemMovementCurve(values.hintSystemMovementCurve)
    , HintSystemScaleCurve(values.hintSystemScaleCurve)
    , HintHighlightMultiplier(values.hintHighlightMultiplier)
    , WaitBeforeHintTime(values.waitBeforeHintTime)
    , WaitBeforeNextHintTime(values.waitBeforeNextHintTime)
    , MissileBezierMovementOffset(values.missileBezierMovementOffset)
    , MissileStartDurationTicks(values.missileStartDurationTicks)
    , PiecesSpawnPowerUpTime(values.piecesSpawnPowerUpTime)
    , ColorBombWaitBetweenSingleColorBombTicks(values.colorBombWaitBetweenSingleColorBombTicks)
    , SwitcherPieceMatchShrink(values.switcherPieceMatchShrink)
    , DefaultSpawnerGravity(values.defaultSpawnerGravity)
    , DelayBetweenBombBombActivation(values.delayBetweenBombBombActivation)
{
    // With any of these a board would never come to rest.
    Require(values.simulationHz >= 1, "simulationHz", "there is at least one tick a second");
    // Only the product counts: the default -9.81 * 4 is about -39.2 and passes, while a factor of
    // 0 fails.
    Require(Gravity.y * GravityFactor < 0, "gravity", "items fall down");
    // More than 0.5 would reach past the edge of the cell.
    Require(SnapThreshold > 0 && SnapThreshold <= 0.5f, "snapThreshold",
            "an item stops near its cell's middle");

    // Truncation drops the started tick: 0.15 seconds at 30 ticks a second are 4.5 ticks and
    // become 4. A duration shorter than a tick becomes 0 ticks, which is allowed here.
    const auto ticked = [this](float seconds)
    {
        Require(seconds >= 0, "durations", "none is less than 0");
        return TickedDuration{seconds, TruncatedTicks(seconds)};
    };
    SwapDuration = ticked(values.swapDuration);
    RemoveCellDuration = ticked(values.removeCellDuration);
    CellLandingDuration = ticked(values.cellLandingDuration);
    FallDelayDuration = ticked(values.fallDelayDuration);
    MissileActivationDuration = ticked(values.missileActivationDuration);
    BombActivationDuration = ticked(values.bombActivationDuration);
    LineblastActivationDuration = ticked(values.lineblastActivationDuration);
    ColorbombActivationDelay = ticked(values.colorBombActivationDelay);
    ColorbombActivationDuration = ticked(values.colorbombActivationDuration);
    ColorbombArmThreshold = ticked(values.colorbombArmDuration);
    ColorbombDelayBetweenShoot = ticked(values.colorbombDelayBetweenShoot);

    // The swap is the exception that may not truncate to 0: 0.03 seconds at 30 ticks a second
    // would be 0.9 ticks and fail.
    Require(SwapDuration.Ticks >= 1, "swapDuration", "a swap takes at least one tick");
    const std::pair<float, const char*> speeds[] = {
        {MaxVelocity, "maxVelocity"},
        {MaxSlideVelocity, "maxSlideVelocity"},
        {LineblastVelocity, "lineblastVelocity"},
        {LineblastVelocityVerticalBooster, "lineblastVelocityVerticalBooster"},
        {LineblastVelocityHorizontalBooster, "lineblastVelocityHorizontalBooster"}};
    // The limit depends on the tick rate: a speed of 28 at 30 ticks a second moves about 0.93
    // cells a tick and passes. At 20 ticks a second even 22 gives 1.1 and fails, so a lower rate
    // needs lower speeds too.
    for (const auto& [speed, field] : speeds)
        Require(speed > 0 && speed * FixedDeltaTime <= 1, field,
                "nothing passes a cell over: it moves by up to one a tick");
}

SwitcherSimulationSettings SwitcherSimulationSettings::CreateDefault()
{
    SwitcherSimulationValues values;
    values.gravityFactor = 4.3f;
    values.maxVelocity = 15;
    values.snapThreshold = 0.05f;
    values.removeCellDuration = 0.15f;
    values.fallDelayDuration = 0.08f;
    values.missileBezierMovementOffset = 2;
    SwitcherSimulationSettings settings(values);
    // SwitcherSimulationValues has no field for this one, so it can only be set afterwards.
    settings.GravityAppendToSlide = -0.5f;
    // Set past the conversion, which would make 0 ticks of 0 seconds: here Ticks doesn't follow
    // from Seconds.
    settings.ColorbombActivationDuration = {0, 10};
    return settings;
}

// Rounding up keeps a wait from ending early: 0.15 seconds at 30 ticks a second become 5 ticks,
// where TruncatedTicks gives 4.
int SwitcherSimulationSettings::CeiledTicks(float seconds) const
{
    return static_cast<int>(std::ceil(seconds / FixedDeltaTime));
}

} // namespace Vorsk::Switcher
