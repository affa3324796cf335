/*
 * Checks the rounding, vector and curve functions against values worked out by hand. Floats are
 * compared exactly where the result has to be exact, and with a tolerance only for the keyed
 * curve.
 */
#include "engine/base/Curve.h"
#include "engine/base/Rounding.h"
#include "engine/base/Vector.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Rounding, HalvesGoToTheEvenNumber)
{
    // Adding 0.5 and cutting off would fail for 0.49999997f, as that sum is rounded to 1 in a
    // float.
    constexpr std::pair<float, int> cases[] = {{2.5f, 2},   {3.5f, 4},  {-0.5f, 0},
                                               {-1.5f, -2}, {2.51f, 3}, {0.49999997f, 0}};
    for (const auto& [value, rounded] : cases)
        EXPECT_EQ(RoundHalfToEven(value), rounded) << value;
}

TEST(Vector, LongOnesAreScaledToTheMaximum)
{
    // The length is 5, so a maximum of 2.5 halves both parts.
    EXPECT_EQ(LimitLength(Vec2f{3, -4}, 2.5f), (Vec2f{1.5f, -2}));
    EXPECT_EQ(LimitLength(Vec2f{3, -4}, 5), (Vec2f{3, -4}));
    // A length of 0 must not be divided by.
    EXPECT_EQ(LimitLength(Vec2f{}, 0), Vec2f{});
    EXPECT_EQ(LimitLength(Vec3f{2, 4, 4}, 3), (Vec3f{1, 2, 2}));
}

TEST(Vector, NearPositionsDifferByRoundingErrorsOnly)
{
    EXPECT_TRUE(IsNear(Vec2f{1, 2}, {1.000009f, 2}));
    EXPECT_FALSE(IsNear(Vec2f{1, 2}, {1.00002f, 2}));
    EXPECT_FALSE(IsNear(Vec3f{}, {0, 0, 0.00002f}));
}

TEST(Curve, AStraightLineAnswersTheTimeExactly)
{
    const Curve line = Curve::Linear();
    for (int i = 0; i <= 1000; ++i)
        ASSERT_EQ(line.At(i / 1000.f), i / 1000.f);
    EXPECT_EQ(line.LastTime(), 1);
}

TEST(Curve, PassesItsKeysWithTheirTangentsAndStandsStillOutside)
{
    // At 1.5 a quarter of the first segment has passed: 4 * (3/16 - 2/64) = 0.625. At 3.5 the
    // tangents 6 and -1 add (6 + 1) / 8 to the mean 3, which gives 3.875.
    const Curve curve{{{1, 0}, {3, 4, 0, 6}, {4, 2, -1, 0}}};
    constexpr std::pair<float, float> cases[] = {{-1, 0}, {1, 0},         {2, 2}, {1.5f, 0.625f},
                                                 {3, 4},  {3.5f, 3.875f}, {4, 2}, {100, 2}};
    for (const auto& [time, value] : cases)
        EXPECT_FLOAT_EQ(curve.At(time), value) << time;
    // A jump: two keys at the same time.
    const Curve jump{{{0, 1}, {1, 1}, {1, 5}, {2, 5}}};
    EXPECT_EQ(jump.At(0.999f), 1);
    EXPECT_EQ(jump.At(1), 5);
}

TEST(Curve, WithoutKeysOrWithOneIsConstant)
{
    EXPECT_EQ(Curve{}.At(3), 0);
    EXPECT_EQ(Curve{}.LastTime(), 0);
    EXPECT_EQ(Curve::Constant(0.487195f).At(-1), 0.487195f);
    EXPECT_EQ(Curve::Constant(0.487195f).At(2), 0.487195f);
}
