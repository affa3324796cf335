#pragma once

#include "engine/base/Curve.h"
#include "engine/base/Vector.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Switcher
{

// A duration in seconds, counted by the simulation in whole ticks.
struct TickedDuration
{
    float Seconds = 0;
    int Ticks = 0;
};

// The tuning values of the match-3 board as the game's content holds them. Durations are in seconds, speeds
// in cells a second. 30 ticks a second let every ray and projectile move at most one cell a tick, so that
// none skips a cell.
struct SwitcherSimulationValues
{
    int simulationHz = 30;
    Engine::Vec2f gravity{0, -9.81f};
    float gravityFactor = 4;
    float maxVelocity = 18;
    float maxSlideVelocity = 12;
    float snapThreshold = 0.08f;
    float lineblastVelocity = 15;
    float lineblastVelocityVerticalBooster = 22;
    float lineblastVelocityHorizontalBooster = 28;
    float swapDuration = 0.15f;
    float removeCellDuration = 0.2f;
    float cellLandingDuration = 0.1f;
    float fallDelayDuration = 0.1f;
    float missileActivationDuration = 0.1f;
    float bombActivationDuration = 0.1f;
    float lineblastActivationDuration = 0.1f;
    int lineblastTicksPerStep = 1;
    float colorBombActivationDelay = 0.1f;
    float colorbombActivationDuration = 1;
    float colorbombArmDuration = 0.2f;
    float colorbombDelayBetweenShoot = 0.1f;
    Engine::Curve hintSystemMovementCurve = Engine::Curve::Linear();
    Engine::Curve hintSystemScaleCurve = Engine::Curve::Constant(0.487195f);
    Engine::Curve hintHighlightMultiplier = Engine::Curve::Linear();
    float waitBeforeHintTime = 4;
    float waitBeforeNextHintTime = 2;
    int missileBezierMovementOffset = 1;
    int missileStartDurationTicks = 9;
    float piecesSpawnPowerUpTime = 0.2f;
    int colorBombWaitBetweenSingleColorBombTicks = 10;
    float switcherPieceMatchShrink = 0.133f;
    float defaultSpawnerGravity = -7;
    float delayBetweenBombBombActivation = 0.15f;
};
BOOST_DESCRIBE_STRUCT(SwitcherSimulationValues, (),
                      (simulationHz, gravity, gravityFactor, maxVelocity, maxSlideVelocity, snapThreshold,
                       lineblastVelocity, lineblastVelocityVerticalBooster,
                       lineblastVelocityHorizontalBooster, swapDuration, removeCellDuration,
                       cellLandingDuration, fallDelayDuration, missileActivationDuration,
                       bombActivationDuration, lineblastActivationDuration, lineblastTicksPerStep,
                       colorBombActivationDelay, colorbombActivationDuration, colorbombArmDuration,
                       colorbombDelayBetweenShoot, hintSystemMovementCurve, hintSystemScaleCurve,
                       hintHighlightMultiplier, waitBeforeHintTime, waitBeforeNextHintTime,
                       missileBezierMovementOffset, missileStartDurationTicks, piecesSpawnPowerUpTime,
                       colorBombWaitBetweenSingleColorBombTicks, switcherPieceMatchShrink,
                       defaultSpawnerGravity, delayBetweenBombBombActivation))

// The same as the simulation reads them: built once for a level, with every duration also in ticks.
struct SwitcherSimulationSettings
{
    explicit SwitcherSimulationSettings(const SwitcherSimulationValues& values);

    // For boards without the game's content: heavier pieces that fall less fast.
    static SwitcherSimulationSettings CreateDefault();

    // Seconds to whole ticks, in single precision: truncated for settings, rounded up for waits.
    int TruncatedTicks(float seconds) const { return static_cast<int>(seconds / FixedDeltaTime); }
    int CeiledTicks(float seconds) const;

    float FixedDeltaTime;
    Engine::Vec2f Gravity;
    float GravityFactor;
    float GravityAppendToSlide = 0; // carried along; slides don't ask for it
    float MaxVelocity;
    float MaxSlideVelocity;
    float SnapThreshold;
    float LineblastVelocity;
    float LineblastVelocityVerticalBooster;
    float LineblastVelocityHorizontalBooster;
    TickedDuration SwapDuration;
    TickedDuration RemoveCellDuration;
    TickedDuration CellLandingDuration;
    TickedDuration FallDelayDuration;
    TickedDuration MissileActivationDuration;
    TickedDuration BombActivationDuration;
    TickedDuration LineblastActivationDuration;
    int LineblastTicksPerStep;
    TickedDuration ColorbombActivationDelay;
    TickedDuration ColorbombActivationDuration;
    TickedDuration ColorbombArmThreshold;
    TickedDuration ColorbombDelayBetweenShoot;
    Engine::Curve HintSystemMovementCurve;
    Engine::Curve HintSystemScaleCurve;
    Engine::Curve HintHighlightMultiplier;
    float WaitBeforeHintTime;
    float WaitBeforeNextHintTime;
    int MissileBezierMovementOffset;
    int MissileStartDurationTicks;
    float PiecesSpawnPowerUpTime;
    int ColorBombWaitBetweenSingleColorBombTicks;
    float SwitcherPieceMatchShrink;
    float DefaultSpawnerGravity;
    float DelayBetweenBombBombActivation;
    int ShuffleSpeed = 350; // milliseconds
};

} // namespace Vorsk::Switcher
