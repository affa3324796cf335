/*
 * Moves, turns and scales an object by tweens and checks its values at chosen moments. Run passes
 * time on the stage in steps of 10 ms, and nothing moves between calls, so each expected value
 * follows from the time passed and the curve. Sequences join tweens one after or beside another,
 * and coroutines wait for them. Further tests end tweens early, from callbacks and by errors, and
 * count allocations while one runs.
 */
#include "Allocations.h"
#include "engine/stage/ExpectNear.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::ElementsAre;

class TweenTest : public testing::Test
{
protected:
    // Lets the time pass in frames.
    void Run(FrameClock::Duration time)
    {
        // Time that is no multiple of 10 ms is rounded up: 125 ms would take 13 frames, which is
        // 130 ms.
        for (; time > 0ms; time -= 10ms)
            stage.Step(10ms);
    }

    Stage stage;
    // Has to come after the stage, which owns the object and must exist before it can be asked for
    // a child.
    Object& icon = stage.Root().AddChild("Icon");
    std::vector<std::string> calls;
};

} // namespace

TEST(Ease, LeadsFromNothingToAll)
{
    struct Case
    {
        Ease Curve;
        float Half;
    };
    // Half is the value in the middle of the time. InQuad gives 0.5 * 0.5 = 0.25 and OutQuad its
    // mirror, 0.75. The Back curves leave the range from 0 to 1 on their way, here at -0.1 and
    // 1.1.
    for (const auto [ease, half] :
         {Case{Ease::Linear, 0.5f}, Case{Ease::InQuad, 0.25f}, Case{Ease::OutQuad, 0.75f},
          Case{Ease::InOutQuad, 0.5f}, Case{Ease::InCubic, 0.125f}, Case{Ease::OutCubic, 0.875f},
          Case{Ease::InOutCubic, 0.5f}, Case{Ease::InSine, 0.2929f}, Case{Ease::OutSine, 0.7071f},
          Case{Ease::InOutSine, 0.5f}, Case{Ease::InBack, -0.1f}, Case{Ease::OutBack, 1.1f}})
    {
        EXPECT_NEAR(EaseAt(ease, 0), 0, 0.0001f) << int(ease);
        EXPECT_NEAR(EaseAt(ease, 0.5f), half, 0.0001f) << int(ease);
        EXPECT_NEAR(EaseAt(ease, 1), 1, 0.0001f) << int(ease);
    }
}

TEST_F(TweenTest, TwoMayMoveTheAxesOfOneObject)
{
    MoveXTo(icon, 8, 1).Ease(Ease::InQuad);
    MoveYTo(icon, 8, 1).Ease(Ease::OutQuad);
    Run(500ms);
    // Half the time is a quarter of the way for x and three quarters for y: 8 * 0.25 = 2 and 8 *
    // 0.75 = 6.
    ExpectNear(icon.LocalPosition, {2, 6, 0});
}

TEST_F(TweenTest, TurnsTheShorterWayOrAsFarAsAsked)
{
    icon.LocalRotation.z = 350;
    RotateTo(icon, {0, 0, 10}, 1).Ease(Ease::Linear);
    Run(750ms);
    // From 350 to 10 the shorter way is 20 degrees forward through 360, and 350 + 0.75 * 20 = 365.
    // At the end the angle is the one asked for, not 370.
    EXPECT_NEAR(icon.LocalRotation.z, 365, 0.01f);
    Run(250ms);
    EXPECT_EQ(icon.LocalRotation.z, 10);

    RotateBy(icon, {0, 0, 1}, 720, 1).Ease(Ease::Linear);
    // Doubled to get whole frames: 250 ms, a quarter of 720 degrees, and 10 + 180 = 190.
    Run(125ms * 2);
    EXPECT_NEAR(icon.LocalRotation.z, 190, 0.01f);
    Run(750ms);
    ExpectNear(icon.LocalRotation, {0, 0, 10});
}

TEST_F(TweenTest, JumpsInArcs)
{
    // Two jumps in one second take half a second each. At 250 ms the first is at its farthest, -2,
    // and at 500 ms it has landed halfway at x = 2.
    JumpTo(icon, {4, 0, 0}, -2, 2, 1).Ease(Ease::Linear);
    Run(250ms);
    ExpectNear(icon.LocalPosition, {1, -2, 0});
    Run(250ms);
    ExpectNear(icon.LocalPosition, {2, 0, 0});
    Run(500ms);
    EXPECT_EQ(icon.LocalPosition, (Vec3f{4, 0, 0}));
}

TEST_F(TweenTest, SwingsEndExactlyWhereTheyBegan)
{
    // Values such as 0.3 and 33.3 have no exact float, so adding a swing and taking it off again
    // could leave a trace. The checks at the end ask for the very same numbers.
    icon.LocalScale = {0.3f, 0.7f, 1};
    icon.LocalRotation = {0, 0, 33.3f};
    const Vec3f scale = icon.LocalScale;
    const Vec3f rotation = icon.LocalRotation;
    float largest = 0;
    float smallest = 1;
    float farthest = 0;
    PunchScale(icon, {0.2f, 0.2f, 0}, 0.5f, 5, 0)
        .OnStep(
            [&]
            {
                largest = std::max(largest, icon.LocalScale.x);
                smallest = std::min(smallest, icon.LocalScale.x);
            });
    ShakeRotation(icon, {0, 0, 5}, 0.5f)
        .OnStep([&] { farthest = std::max(farthest, std::abs(icon.LocalRotation.z - rotation.z)); });
    Run(500ms);
    EXPECT_EQ(icon.LocalScale, scale);
    EXPECT_EQ(icon.LocalRotation, rotation);
    // The largest swing would lead from 0.3 to 0.5, so passing 0.4 shows that most of it happens.
    EXPECT_GT(largest, 0.4f);
    EXPECT_GE(smallest, 0.3f) << "without elasticity it never swings to the other side";
    EXPECT_GT(farthest, 1);
    EXPECT_LE(farthest, 5);
}

TEST_F(TweenTest, ACallbackMayEndAnyTween)
{
    MoveXTo(icon, 1, 0.1f)
        .OnComplete(
            [&]
            {
                calls.push_back("complete");
                KillTweens(icon);
            })
        .OnKill([&] { calls.push_back("kill"); });
    MoveYTo(icon, 1, 0.2f)
        .OnComplete([&] { calls.push_back("never"); })
        .OnKill([&] { calls.push_back("other kill"); });
    Run(200ms);
    // The callback kills its own tween while that is still completing. The other one hears of it
    // at once, its own OnKill follows last and only once, and "never" is not called.
    EXPECT_THAT(calls, ElementsAre("complete", "other kill", "kill"));
    EXPECT_LT(icon.LocalPosition.y, 1);
}

TEST_F(TweenTest, ASequenceTakesEachStartWhenItsTurnComes)
{
    Object& badge = stage.Root().AddChild("Badge");
    // The x move takes 0 to 100 ms and the badge 0 to 200 ms. Waiting starts after the longer of
    // the two, so the call comes at 300 ms and the last move runs from 300 to 400 ms.
    const Tween sequence = Sequence(icon)
                               .Then(MoveXTo(icon, 10, 0.1f))
                               .With(MoveYTo(badge, 5, 0.2f))
                               .Wait(0.1f)
                               .Call([&] { calls.push_back("there"); })
                               .Then(MoveXTo(icon, 0, 0.1f).Ease(Ease::Linear))
                               .Play();
    Run(100ms);
    EXPECT_FLOAT_EQ(icon.LocalPosition.x, 10);
    Run(190ms);
    EXPECT_FLOAT_EQ(badge.LocalPosition.y, 5);
    EXPECT_TRUE(calls.empty());
    // Moved at 290 ms, just before the last part starts. That part has to begin at 20, so halfway,
    // at 350 ms, it is at 10. A start noted when the sequence was made would give another value.
    icon.LocalPosition.x = 20;
    Run(60ms);
    EXPECT_THAT(calls, ElementsAre("there"));
    EXPECT_NEAR(icon.LocalPosition.x, 10, 0.01f);
    EXPECT_TRUE(sequence.IsPlaying());
    Run(50ms);
    EXPECT_EQ(icon.LocalPosition.x, 0);
    EXPECT_FALSE(sequence.IsPlaying());
}

TEST_F(TweenTest, ASequenceEndsWithAllItsParts)
{
    const auto wait = [](Tween tween) -> Task<> { co_await tween; };
    const auto play = [&](const Tween& last)
    { return Sequence(icon).Then(MoveXTo(icon, 10, 1)).Then(last).Play(); };

    Tween killed = MoveYTo(icon, 5, 1);
    const Task<> waiting = wait(killed);
    // The awaited tween is the second part and would begin after one second. Killed at 500 ms, it
    // has not begun, and whoever waits for it must be released all the same.
    play(killed);
    Run(500ms);
    KillTweens(icon);
    EXPECT_TRUE(waiting.IsDone());
    EXPECT_LT(icon.LocalPosition.x, 10);

    play(MoveYTo(icon, 5, 1));
    Run(10ms);
    FinishTweens(icon);
    // Finishing after 10 ms also carries out the part whose turn had not come: x is 10 and y is 5.
    EXPECT_EQ(icon.LocalPosition, (Vec3f{10, 5, 0}));
}

TEST_F(TweenTest, ABrokenStepLeavesNobodyWaiting)
{
    const auto wait = [](Tween tween) -> Task<> { co_await tween; };
    const Tween broken =
        stage.Tweens.Add(icon, 0.05f, [](float) { throw std::runtime_error("The picture is gone."); });
    const Task<> waiting = wait(broken);
    // Has to start before the time runs, or the message would go past it.
    testing::internal::CaptureStderr();
    Run(60ms);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("The picture is gone."));
    EXPECT_TRUE(waiting.IsDone());
}

TEST_F(TweenTest, MovingAllocatesNothing)
{
    MoveTo(icon, {1, 2, 3}, 10);
    // The first frames may still allocate. The tween lasts 10 seconds, so it keeps moving during
    // the whole second that is counted.
    Run(20ms);
    const std::size_t before = AllocationCount();
    Run(1s);
    EXPECT_EQ(AllocationCount(), before);
}

} // namespace Engine
