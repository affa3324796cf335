/*
 * Writes each easing as an ease-in lambda from 0 to 1 and hands it to Ease, which clamps t and
 * mirrors the curve for the other modes. Nothing is kept between calls, so the result depends on
 * the arguments alone. Elastic and exponential easing share the helper Exponential.
 */
#include "engine/base/Easing.h"

#include <cmath>
#include <numbers>

namespace Engine::Easing
{

namespace
{

constexpr double halfPi = std::numbers::pi / 2;

// Grows from 0 to 1, steeper with a larger exponent; a straight line for 0.
float Exponential(float x, float exponent)
{
    // The quotient below would be 0 / 0.
    if (exponent == 0)
        return x;
    const auto growth = [](float power) { return static_cast<float>(std::exp(double{power}) - 1); };
    return growth(exponent * x) / growth(exponent);
}

} // namespace

float EaseQuadratic(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return x * x; }, mode);
}

float EaseCubic(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return x * x * x; }, mode);
}

float EaseQuartic(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return x * x * x * x; }, mode);
}

float EaseQuintic(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return x * x * x * x * x; }, mode);
}

float EaseCircle(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return 1 - std::sqrt(1 - x * x); }, mode);
}

float EaseSine(float t, EasingMode mode)
{
    return Ease(
        t, [](float x) { return 1 + static_cast<float>(std::sin((1 - double{x}) * -halfPi)); }, mode);
}

float EasePower(float t, float power, EasingMode mode)
{
    return Ease(
        t, [=](float x) { return std::pow(x, std::max(power, 0.0f)); }, mode);
}

float EaseExponential(float t, float exponent, EasingMode mode)
{
    return Ease(
        t, [=](float x) { return Exponential(x, exponent); }, mode);
}

float EaseBack(float t, float amplitude, EasingMode mode)
{
    // The sine term is 0 at both ends and negative between them for a positive amplitude: with
    // amplitude 1, x = 0.5 gives 0.125 - 0.5 = -0.375.
    const auto curve = [=](float x)
    { return x * x * x + std::sin(x * -std::numbers::pi_v<float>) * (amplitude * x); };
    return Ease(t, curve, mode);
}

float EaseElastic(float t, int oscillations, float springiness, EasingMode mode)
{
    // The extra quarter turn makes the sine 1 at x = 1, so the curve ends at 1.
    const double angle = 2 * std::numbers::pi * std::max(oscillations, 0) + halfPi;
    const auto curve = [=](float x)
    { return Exponential(x, std::max(springiness, 0.0f)) * static_cast<float>(std::sin(angle * x)); };
    return Ease(t, curve, mode);
}

float EaseBounce(float t, int bounces, float bounciness, EasingMode mode)
{
    const auto n = static_cast<float>(std::max(bounces, 0));
    // At 1 both 1 - b and log(b) would be 0, and both are divisors.
    const float b = std::max(bounciness, 1.001f);
    const float power = std::pow(b, n);
    // Total width, the first bounce being 1 wide and each next one b times wider: 2 bounces with b
    // = 2 give 1 + 2 + 4 / 2 = 5.
    const float units = (1 - power) / (1 - b) + power * 0.5f; // the last bounce is cut off at its top

    const auto curve = [=](float x)
    {
        // Solves the geometric sum for the bounce that x falls in. In that example x = 1 gives
        // position 6, whose logarithm to base 2 rounds down to bounce 2, from 0.6 to 1.4.
        const float position = 1 - (1 - b) * units * x;
        const float bounce = std::floor(static_cast<float>(std::log(double{position}) / std::log(double{b})));
        const float start = (1 - std::pow(b, bounce)) / ((1 - b) * units);
        const float end = (1 - std::pow(b, bounce + 1)) / ((1 - b) * units);
        const float middle = (start + end) * 0.5f;
        const float distance = x - middle;
        const float radius = middle - start;
        const float height = std::pow(1 / b, n - bounce);
        // A parabola, 0 at start and end and height at the middle.
        return (distance + radius) * ((distance - radius) * (-height / (radius * radius)));
    };
    return Ease(t, curve, mode);
}

} // namespace Engine::Easing
