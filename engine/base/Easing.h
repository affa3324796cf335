#pragma once

#include "engine/base/Errors.h"

#include <algorithm>
#include <cstdint>

// Eased progress: t from 0 to 1 in, 0 to 1 out. The simulation moves pieces along these curves, so every
// operation rounds as it is written.
namespace Engine::Easing
{

enum class EasingMode : std::int32_t
{
    EaseIn = 0,
    EaseOut = 1,
    EaseInOut = 2
};

// The curve maps float to float and describes the ease-in.
template <class Curve>
float Ease(float t, const Curve& curve, EasingMode mode)
{
    t = std::clamp(t, 0.0f, 1.0f);
    switch (mode)
    {
    case EasingMode::EaseIn:
        return curve(t);
    case EasingMode::EaseOut:
        return 1 - curve(1 - t);
    case EasingMode::EaseInOut:
        return t >= 0.5f ? (1 - curve((1 - t) * 2)) * 0.5f + 0.5f : curve(t * 2) * 0.5f;
    }
    throw NotSupportedError("There is no such easing mode");
}

float EaseQuadratic(float t, EasingMode mode);
float EaseCubic(float t, EasingMode mode);
float EaseQuartic(float t, EasingMode mode);
float EaseQuintic(float t, EasingMode mode);
float EaseCircle(float t, EasingMode mode);
float EaseSine(float t, EasingMode mode);
float EasePower(float t, float power, EasingMode mode);
float EaseExponential(float t, float exponent, EasingMode mode);

// Draws back before it goes.
float EaseBack(float t, float amplitude, EasingMode mode);

// Swings to and fro, wider each time.
float EaseElastic(float t, int oscillations, float springiness, EasingMode mode);

// Each bounce is higher than the one before by the factor of bounciness.
float EaseBounce(float t, int bounces, float bounciness, EasingMode mode);

} // namespace Engine::Easing
