#pragma once

#include "engine/base/Event.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/motion/ValueRange.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstddef>
#include <cstdint>
#include <optional>
#include <random>
#include <vector>

namespace Engine
{

class BoxCollider;

// Where particles start, and which way they fly.
enum class EmitterShape
{
    Point,  // to all sides
    Circle, // outwards
    Box,    // upwards
    Cone    // from a point upwards, opened by the angle
};
BOOST_DESCRIBE_ENUM(EmitterShape, Point, Circle, Box, Cone)

struct Burst
{
    float Time = 0;
    int Count = 10;
};
BOOST_DESCRIBE_STRUCT(Burst, (), (Time, Count))

// How an effect looks. Lengths are units of its object's space, angles degrees, times seconds; values over
// the life of a particle go from 0 to 1.
struct ParticleEffect
{
    std::vector<Asset<Sprite>> Pictures; // the particles take them in turn
    Engine::Blend Blend = Engine::Blend::Normal;
    float Seconds = 1; // for which it emits
    bool Loops = false;
    float Delay = 0;
    float Rate = 0;            // particles a second
    std::vector<Burst> Bursts; // in the order of their times
    int Maximum = 200;

    EmitterShape Shape = EmitterShape::Point;
    Vec2f ShapeSize{1, 1};
    float ShapeAngle = 30;

    // At the start of a particle, over the time for which the effect emits.
    ValueRange Life = ValueRange::Constant(1);
    ValueRange Speed = ValueRange::Constant(1);
    ValueRange Size = ValueRange::Constant(1); // of the longer side of the picture
    ValueRange Rotation;
    ValueRange Spin;
    Vec2f Gravity;
    float Drag = 0;        // the part of the speed that is lost in a second
    Curve SizeOverLife;    // without keys it stays 1
    Curve OpacityOverLife; // the same
    Color StartColor;
    Color EndColor;
    bool FollowsObject = false; // what flies already moves with the object
    // Bounces off BoxColliders on these object layers: a bit for each.
    std::uint32_t CollidesWith = 0;
    float Bounce = 0.5f; // the part of the speed that is left
};
BOOST_DESCRIBE_STRUCT(ParticleEffect, (),
                      (Pictures, Blend, Seconds, Loops, Delay, Rate, Bursts, Maximum, Shape, ShapeSize,
                       ShapeAngle, Life, Speed, Size, Rotation, Spin, Gravity, Drag, SizeOverLife,
                       OpacityOverLife, StartColor, EndColor, FollowsObject, CollidesWith, Bounce))

// Effects have many numbers, which files write short: a range is a number, or two with chance in between, and
// a curve its values with their times.
//
//     "Life": [0.3, 0.5], "Speed": 2, "SizeOverLife": [[0, 1], [0.4, 0.6], [1, 0]]
template <>
void DataReader::Read(const DataValue& value, ParticleEffect& effect) const;

// Starts when its object is activated, from the end of that frame on, so that it may be placed first.
// Switching the object off clears it.
class ParticleSystem : public Drawable
{
public:
    ParticleEffect Effect;
    bool PlaysAutomatically = true;

    // These reach all particle systems below the object too. One that emits already goes on.
    void Play();
    void Stop(); // what flies already flies on
    void Clear();

    // Until the last particle is gone, here and below.
    bool IsPlaying() const;
    // They have stopped emitting, and the last particle is gone.
    Event<> Stopped;

    // Without one, every start looks different.
    void SetSeed(std::optional<std::uint32_t> seed);

    Box Bounds() const override;
    void OnActivate() override;
    void OnDeactivate() override;
    void OnAnimate() override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    // In the world, or in the object's space when it follows it.
    struct Particle
    {
        Vec2f Position;
        Vec2f Velocity;
        float Rotation;
        float Spin;
        float Size;
        float Age;
        float Life;
        std::uint32_t Picture;
    };

    void Begin();
    void Prepare(const Affine& world);
    void Emit(float seconds, const Affine& world);
    void AddParticle(const Affine& space);
    void Move(float seconds, const Affine& space, float gravityScale);
    void BounceOff(const BoxCollider& collider, const Affine& space);
    void Reseed(std::uint32_t seed);
    float Chance(); // 0 to 1

    std::vector<Particle> _particles;
    std::vector<Ref<BoxCollider>> _colliders;
    std::optional<std::uint32_t> _seed;
    std::minstd_rand _random;
    float _time = 0;
    float _owed = 0; // particles, by the rate
    std::size_t _nextBurst = 0;
    std::uint32_t _emitted = 0;
    std::uint32_t _starts = 0;
    float _side = 0; // to which the last one flew, 0 to 1 around
    Vec3f _lastPlace;
    bool _isEmitting = false;
    bool _isFresh = false; // has not emitted yet
    bool _isReported = true;
};
BOOST_DESCRIBE_STRUCT(ParticleSystem, (Drawable), (Effect, PlaysAutomatically))

} // namespace Engine
