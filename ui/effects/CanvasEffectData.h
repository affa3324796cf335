#pragma once

#include "core/SerializedDictionary.h"
#include "engine/base/Curve.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Template.h"
#include "engine/stage/motion/ValueRange.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <vector>

// How effects over the interface look and fly.
namespace Vorsk::Shared
{

enum class CanvasParticleRenderOrder : std::int32_t
{
    Front = 0,
    Back = 1,
    Priority = 2
};

BOOST_DEFINE_FIXED_ENUM_CLASS(CanvasParticleType, std::int32_t, Coin, PetToken, Reward,
                              InGameBoosterChainUnlock, MetaBarFillComplete, ForeshadowUnlockedItem,
                              GameWonEffect, ForeshadowUnlockedTakeover, AvatarTargetEffect, CurrencyText,
                              GreenPiece, GatheredLifeUnlocked, GatheredLife, BluePieceDog, BluePieceCat,
                              RedPieceDog, RedPieceCat, InGameCoin, WonGameRewardToken, WonGameRewardCoin,
                              Multiplier, NegativeBurst, BreakLock, EndOfContentReward, BombCollectItem,
                              Socialgift, DailyMissionReward, SwitcherTargetUpdate, SocialBooster2,
                              SocialBooster1, SocialLifeGained, SocialBoosterRetryGained, DuelEventIconReward,
                              NurtureEventReward, NurtureFeedingHeart)
static_assert(static_cast<int>(CanvasParticleType::NurtureFeedingHeart) == 34);

// One stretch of a flight. The curves go from 0, the start, to 1, the target.
struct ParticleMovementData
{
    float movementDuration = 1.4f;
    Engine::Curve movementX;
    Engine::Curve movementY;
};
BOOST_DESCRIBE_STRUCT(ParticleMovementData, (), (movementDuration, movementX, movementY))

using ParticleTemplate = Engine::Asset<Engine::Template>; // with a CanvasParticle

struct CanvasParticleData
{
    ParticleTemplate mainEffect;
    ParticleTemplate mainEffectBack;
};
BOOST_DESCRIBE_STRUCT(CanvasParticleData, (), (mainEffect, mainEffectBack))

// Ranges are from a least to a greatest value.
struct CanvasMovingParticleData : CanvasParticleData
{
    // Callers play these where a flight starts and ends.
    ParticleTemplate spawnEffectFront;
    ParticleTemplate spawnEffectBack;
    ParticleTemplate endEffectFront;
    ParticleTemplate endEffectBack;
    std::vector<ParticleMovementData> movementData; // one for each stretch; none for what stays in its place
    // Thrown to any side at most this fast, and pulled to the target more and more.
    bool hasVelocity = false;
    float velocity = 0;
    Engine::ValueRange attractor{{{{0, 0, 0, 0}, {1, 1, 0, 0}}}, {}};
    float timeBetweenSpawns = 0; // where a caller sends several
    float pauseQuotient = 0;     // the part of the way at which it rests
    Engine::Vec2f pauseDuration;
    float randomQuotient = 0; // the part of the way during which its start drifts
    Engine::Vec2f randomOffsetY;
    Engine::Vec2f randomOffsetX;
    bool HasText = false;
    bool HasAnimationClip = false;
    bool OrientTowardsTarget = false;
    bool StreamOfParticles = false; // for callers
    bool PauseBetweenWaypoints = false;
};
BOOST_DESCRIBE_STRUCT(CanvasMovingParticleData, (CanvasParticleData),
                      (spawnEffectFront, spawnEffectBack, endEffectFront, endEffectBack, movementData,
                       hasVelocity, velocity, attractor, timeBetweenSpawns, pauseQuotient, pauseDuration,
                       randomQuotient, randomOffsetY, randomOffsetX, HasText, HasAnimationClip,
                       OrientTowardsTarget, StreamOfParticles, PauseBetweenWaypoints))

using CanvasVFXDictionary = Core::SerializedDictionary<CanvasParticleType, CanvasMovingParticleData>;

// A place on a way, and the seconds that it takes to get there from the one before.
struct Waypoint
{
    float duration = 0;
    Engine::Vec3f position;
};

} // namespace Vorsk::Shared
