#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/ValueRange.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <random>
#include <vector>

namespace Engine
{

enum class EmitterShape
{
    Point,
    Circle,
    Box,
    Cone // upwards, opened by the angle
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
    std::vector<Asset<Sprite>> Pictures; // one of them for each particle
    Engine::Blend Blend = Engine::Blend::Normal;
    float Seconds = 1; // for which it emits
    bool Loops = false;
    float Delay = 0;
    float Rate = 0; // particles a second
    std::vector<Burst> Bursts;
    int Maximum = 200;

    EmitterShape Shape = EmitterShape::Point;
    Vec2f ShapeSize{1, 1};
    float ShapeAngle = 30;

    ValueRange Life = ValueRange::Constant(1);
    ValueRange Speed = ValueRange::Constant(1);
    ValueRange Size = ValueRange::Constant(1);
    ValueRange Rotation;
    ValueRange Spin;
    Vec2f Gravity;
    float Drag = 0;
    Curve SizeOverLife;    // without keys it stays 1
    Curve OpacityOverLife; // the same
    Color StartColor;
    Color EndColor;
    bool FollowsObject = false; // what flies already moves with the object
    // Bounces off BoxColliders on these object layers: a bit for each.
    std::uint32_t CollidesWith = 0;
};
BOOST_DESCRIBE_STRUCT(ParticleEffect, (),
                      (Pictures, Seconds, Loops, Delay, Rate, Bursts, Maximum, Shape, ShapeSize, ShapeAngle,
                       Life, Speed, Size, Rotation, Spin, Gravity, Drag, SizeOverLife, OpacityOverLife,
                       StartColor, EndColor, FollowsObject, CollidesWith))

// Starts when its object is activated, from the end of that frame on, so that it may be placed first.
// Switching the object off clears it.
class ParticleSystem : public Drawable
{
public:
    ParticleEffect Effect;
    bool PlaysAutomatically = true;

    // These reach all particle systems below the object too.
    void Play();
    void Stop(); // what flies already flies on
    void Clear();

    // Until the last particle is gone.
    bool IsPlaying() const;
    // It has stopped emitting, and its last particle is gone.
    Event<> Stopped;

    // Without one, every start looks different.
    void SetSeed(std::optional<std::uint32_t> seed);

    Box Bounds() const override;
    void OnActivate() override;
    void OnDeactivate() override;
    void OnAnimate() override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    struct Particle
    {
        Vec2f Position;
        Vec2f Velocity;
        float Rotation;
        float Spin;
        float Size;
        float Age;
        float Life;
        int Picture;
    };

    std::vector<Particle> _particles;
    std::optional<std::uint32_t> _seed;
    std::minstd_rand _random;
    float _time = 0;
    float _owed = 0;
    bool _isEmitting = false;
};
BOOST_DESCRIBE_STRUCT(ParticleSystem, (Drawable), (Effect, PlaysAutomatically))

// A ribbon behind a moving object.
class Trail : public Drawable
{
public:
    float Seconds = 0.5f; // for which a point stays
    float Width = 0.2f;
    Curve WidthOverLife; // without keys it stays 1
    Color End{1, 1, 1, 0};
    Asset<Sprite> Picture;

    void Clear();

    Box Bounds() const override;
    void OnDeactivate() override;
    void OnAnimate() override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    struct Point
    {
        Vec2f Position;
        float Age;
    };

    std::vector<Point> _points;
};
BOOST_DESCRIBE_STRUCT(Trail, (Drawable), (Seconds, Width, WidthOverLife, End, Picture))

} // namespace Engine
