/*
 * Three independent components that draw their timing, speed or position from a random source
 * between limits set on them. Construct has to hand over that source before OnStart, which draws
 * from it directly or starts the coroutine that does.
 */
#include "world/yard/AmbientMotion.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"

#include <cmath>

namespace Vorsk::World
{

namespace
{

float Between(float low, float high, Core::RandomSource& random)
{
    return std::lerp(low, high, static_cast<float>(random.Sample()));
}

} // namespace

void AnimationRandomOffset::OnStart()
{
    anim->SetTime(Between(minTime, maxTime, *_random));
    anim->Speed = Between(minSpeed, maxSpeed, *_random);
}

void CloudMovement::MoveTo(float x)
{
    Engine::Vec3f place = Owner().WorldPosition();
    place.x = x;
    Owner().SetWorldPosition(place);
}

void CloudMovement::OnStart()
{
    _speed = Between(minSpeed, maxSpeed, *_random);
    MoveTo(Between(minStartPositionX, maxStartPositionX, *_random));
}

void CloudMovement::OnUpdate()
{
    // Scaled by the frame time, so the drift doesn't depend on the frame rate.
    const float x = Owner().WorldPosition().x + _speed * Clock().DeltaSeconds();
    // A cloud that passes the end gets a new speed for its next crossing: with the defaults, one
    // that reaches 7.01 goes back to -7.
    if (x > endPositionX)
        _speed = Between(minSpeed, maxSpeed, *_random);
    MoveTo(x > endPositionX ? resetPositionX : x);
}

Engine::Task<> EyeAnimationRandomOffset::BlinkAsync()
{
    const auto wait = [this](float seconds)
    { return Clock().DelayAsync(Engine::FrameClock::Seconds(seconds)); };
    const auto blinkTo = [this](float scale)
    {
        for (const auto& eye : eyes)
            Engine::ScaleYTo(*eye, scale, eyeBlinkTimeHalf).Ease(Engine::Ease::InOutSine);
    };
    while (true)
    {
        co_await wait(Between(minWaitTime, maxWaitTime, *_random));
        blinkTo(0);
        // Waits out the closing tween first, so the random time counts from when the eyes are
        // shut. A closed time of 0 still gives a full blink.
        co_await wait(eyeBlinkTimeHalf);
        co_await wait(Between(minEyeClosedTime, maxEyeClosedTime, *_random));
        blinkTo(defaultEyeYScale);
    }
}

} // namespace Vorsk::World
