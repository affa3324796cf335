/*
 * Checks flights that carry an object through points or to another object, by stepping the stage
 * and comparing the coin's place with one worked out by hand.
 */
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Flight.h"

#include <gtest/gtest.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;

class Flight : public testing::Test
{
protected:
    Flight()
        : coin(stage.Root().AddChild("Coin"))
    {
        // Points of a flight have only x and y; a depth other than 0 shows that it is kept.
        coin.LocalPosition = {0, 0, 7};
    }

    Stage stage;
    Object& coin;
};

TEST_F(Flight, PassesItsPointsAtTheTimesOfItsSegments)
{
    // Two segments of 0.2 and 0.4 seconds: 5 units per 100 ms on both, as 10 / 0.2 = 20 / 0.4.
    // Empty curves give even movement.
    const Tween flight = FlyThrough(coin, {{10, 0}, {10, 20}}, {{0.2f, {}, {}}, {0.4f, {}, {}}});
    const Vec3f places[] = {{5, 0, 7}, {10, 0, 7}, {10, 5, 7}, {10, 10, 7}, {10, 15, 7}, {10, 20, 7}};
    for (const Vec3f place : places)
    {
        stage.Step(100ms);
        EXPECT_TRUE((coin.WorldPosition() - place).Length() < 0.001f)
            << coin.WorldPosition().x << ' ' << coin.WorldPosition().y << ", not " << place.x << ' '
            << place.y;
    }
    // A little more than the sum of the segments, so rounding cannot leave the flight unfinished.
    stage.Step(1ms);
    EXPECT_FALSE(flight.IsPlaying());
    EXPECT_EQ(coin.WorldPosition(), (Vec3f{10, 20, 7}));
}

TEST_F(Flight, BendsWhereItsCurvesDiffer)
{
    const Curve late{{{0, 0, 0, 0}, {1, 1, 2, 2}}}; // the square of the time
    const Vec2f middle = PointOnSegment({0, 0}, {100, 100}, {1, Curve::Linear(), late}, 0.5f);
    EXPECT_FLOAT_EQ(middle.x, 50);
    EXPECT_FLOAT_EQ(middle.y, 25);
}

TEST_F(Flight, FollowsItsTargetAndGoesOnWhenThatDies)
{
    Object& counter = stage.Root().AddChild("Counter");
    FlyTo(coin, counter, {1, {}, {}});
    // Moved after the flight began: halfway the coin is at 5, so the target's present place
    // counts.
    counter.LocalPosition = {10, 0, 0};
    stage.Step(500ms);
    EXPECT_FLOAT_EQ(coin.WorldPosition().x, 5);
    counter.Destroy();
    // With the target gone, the coin still arrives at its last place.
    stage.Step(501ms);
    EXPECT_FLOAT_EQ(coin.WorldPosition().x, 10);
}

} // namespace

} // namespace Engine
