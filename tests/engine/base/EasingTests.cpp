/*
 * Runs the easing curves through shared checks of their ends, middle and clamping, then compares
 * single points with values worked out by hand. Two short tests pin the exact bits of one result
 * and the refusal of an unknown mode.
 */
#include "engine/base/Easing.h"
#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <bit>
#include <cstdint>
#include <functional>

namespace
{

using namespace Engine::Easing;
using enum EasingMode;

TEST(Easing, EveryCurveRunsFromZeroToOne)
{
    const struct
    {
        const char* Name;
        std::function<float(float, EasingMode)> Curve;
    } curves[] = {
        {"quadratic", EaseQuadratic},
        {"cubic", EaseCubic},
        {"quartic", EaseQuartic},
        {"quintic", EaseQuintic},
        {"circle", EaseCircle},
        {"sine", EaseSine},
        {"power", [](float t, EasingMode mode) { return EasePower(t, 2.5f, mode); }},
        {"exponential", [](float t, EasingMode mode) { return EaseExponential(t, 3, mode); }},
        {"back", [](float t, EasingMode mode) { return EaseBack(t, 1, mode); }},
        {"elastic", [](float t, EasingMode mode) { return EaseElastic(t, 3, 3, mode); }},
        {"bounce", [](float t, EasingMode mode) { return EaseBounce(t, 3, 2, mode); }},
    };
    for (const auto& [name, curve] : curves)
    {
        for (const EasingMode mode : {EaseIn, EaseOut, EaseInOut})
        {
            EXPECT_NEAR(curve(0, mode), 0, 1e-6) << name;
            EXPECT_NEAR(curve(1, mode), 1, 1e-6) << name;
            // Input outside 0 to 1 is clamped, so -0.5 must give exactly what 0 gives, and 7 what
            // 1 gives.
            EXPECT_EQ(curve(-0.5f, mode), curve(0, mode)) << name;
            EXPECT_EQ(curve(7, mode), curve(1, mode)) << name;
        }
        EXPECT_NEAR(curve(0.5f, EaseInOut), 0.5, 1e-6) << name;
    }
}

TEST(Easing, FollowsItsFormula)
{
    // EaseOut mirrors EaseIn: 1 - (1 - 0.5)^2 = 0.75. EaseInOut squeezes both into halves: at 0.25
    // it is 0.5^2 / 2 = 0.125. Some cases guard a formula at its weak spot: an exponent of 0 in
    // EaseExponential would divide 0 by 0 and has to give t itself, and a power of -1 at 0 has to
    // give 1, not infinity.
    const struct
    {
        float Value;
        double Expected;
    } cases[] = {
        {EaseQuadratic(0.5f, EaseOut), 0.75},
        {EaseQuadratic(0.25f, EaseInOut), 0.125},
        {EaseQuadratic(0.75f, EaseInOut), 0.875},
        {EaseCubic(0.5f, EaseIn), 0.125},
        {EaseQuartic(0.5f, EaseIn), 0.0625},
        {EaseQuintic(0.5f, EaseIn), 0.03125},
        {EaseCircle(0.6f, EaseIn), 0.2},
        {EaseSine(1 / 3.0f, EaseIn), 0.1339746},
        {EasePower(0.3f, 1, EaseIn), 0.3},
        {EasePower(0, -1, EaseIn), 1},
        {EaseExponential(0.3f, 0, EaseIn), 0.3},
        {EaseExponential(0.5f, 2, EaseIn), 0.2689414},
        {EaseBack(0.5f, 1, EaseIn), -0.375},
        {EaseElastic(0.5f, 0, 0, EaseIn), 0.3535534},
        {EaseElastic(0.5f, 1, 2, EaseIn), -0.1901703},
        {EaseBounce(0.1f, 3, 2, EaseIn), 0.0475},
        {EaseBounce(0.2f, 3, 2, EaseIn), 0.24},
        {EaseBounce(0.5f, 3, 2, EaseIn), 0.46875},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_NEAR(cases[i].Value, cases[i].Expected, 1e-6) << "case " << i;
}

// The path of a swapped piece; recorded levels rely on it.
TEST(Easing, RoundsEachStepToSinglePrecision)
{
    // The float nearest to 0.36 is 0x3EB851EC. Rounding after each operation ends two steps lower,
    // so computing in double and rounding once would break this.
    EXPECT_EQ(std::bit_cast<std::uint32_t>(EaseQuadratic(0.2f, EaseOut)), 0x3EB851EAu);
}

TEST(Easing, RefusesAnUnknownMode)
{
    EXPECT_THROW(EaseQuadratic(0.5f, EasingMode{3}), Engine::NotSupportedError);
}

} // namespace
