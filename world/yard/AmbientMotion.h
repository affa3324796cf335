#pragma once

#include "core/Random.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

#include <vector>

// What keeps the yard alive while nobody touches it. Everything moves by chance, so that nothing seems to
// repeat itself.
namespace Vorsk::World
{

// Copies of a looping clip don't move in step.
class AnimationRandomOffset : public Engine::Component
{
public:
    Engine::Ref<Engine::ClipPlayer> anim;
    float minTime = 0;
    float maxTime = 0;
    float minSpeed = 1;
    float maxSpeed = 1;

    void Construct(Core::RandomSource& random) { _random = &random; }
    void OnStart() override;

private:
    Core::RandomSource* _random = nullptr;
};
BOOST_DESCRIBE_STRUCT(AnimationRandomOffset, (), (anim, minTime, maxTime, minSpeed, maxSpeed))

// Drifts to the right, and comes again from the left.
class CloudMovement : public Engine::Component
{
public:
    float minSpeed = 0.05f; // in a second
    float maxSpeed = 0.2f;
    float minStartPositionX = -10;
    float maxStartPositionX = -5;
    float endPositionX = 7;
    float resetPositionX = -7;

    void Construct(Core::RandomSource& random) { _random = &random; }
    void OnStart() override;
    void OnUpdate() override;

private:
    void MoveTo(float x);

    Core::RandomSource* _random = nullptr;
    float _speed = 0;
};
BOOST_DESCRIBE_STRUCT(CloudMovement, (),
                      (minSpeed, maxSpeed, minStartPositionX, maxStartPositionX, endPositionX,
                       resetPositionX))

// Closes eyes now and then, those of one face together.
class EyeAnimationRandomOffset : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Object>> eyes;
    float minWaitTime = 3;
    float maxWaitTime = 20;
    float eyeBlinkTimeHalf = 0.1f;
    float minEyeClosedTime = 0;
    float maxEyeClosedTime = 1;
    float defaultEyeYScale = 0.13f; // of the open eye

    void Construct(Core::RandomSource& random) { _random = &random; }
    void OnStart() override { Start(BlinkAsync()); }

private:
    Engine::Task<> BlinkAsync();

    Core::RandomSource* _random = nullptr;
};
BOOST_DESCRIBE_STRUCT(EyeAnimationRandomOffset, (),
                      (eyes, minWaitTime, maxWaitTime, eyeBlinkTimeHalf, minEyeClosedTime, maxEyeClosedTime,
                       defaultEyeYScale))

} // namespace Vorsk::World
