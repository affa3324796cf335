/*
 * Checks the order of events within a frame, how quick touches are spread over frames, and how
 * tweens let go of those who wait for them. The frame test has each hook, signal, tween and flow
 * add a word to one string, so that a single comparison shows the whole order. The input tests use
 * an Input without a stage and call BeginFrame by hand, since touches show up only then.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::ElementsAre;

// Each hook adds its word to a string shared with the test, which Construct gets from the scope
// and which has to outlive the component.
class Hooks : public Component
{
public:
    void Construct(std::string& order) { _order = &order; }

    void OnInput() override { *_order += "input "; }
    void OnFixedUpdate() override { *_order += "fixed "; }
    void OnStart() override { *_order += "start "; }
    void OnUpdate() override { *_order += "update "; }
    void OnAnimate() override { *_order += "animate "; }
    void OnLateUpdate() override { *_order += "late "; }
    void OnLayout() override { *_order += "layout "; }

private:
    std::string* _order = nullptr;
};
BOOST_DESCRIBE_STRUCT(Hooks, (), ())

Task<> NoteAsync(FrameClock& clock, std::string& order)
{
    co_await clock.NextFrame();
    order += "wait ";
}

} // namespace

TEST(Stage, GoesThroughAFrameInOrder)
{
    std::string happened;
    Scope services([&](ContainerBuilder& builder) { builder.Instance(happened); });
    Stage stage;
    stage.Root().SetServices(services);
    stage.Root().AddChild("Object").Add<Hooks>();
    const auto touched = stage.Input.PointerDown.Connect([&](Vec2f) { happened += "touch "; });
    const auto ticked = stage.Ticked.Connect([&] { happened += "tick "; });
    // Lasts exactly as long as the first step, so it speaks once and is over.
    stage.Tweens.Add(stage.Root(), 0.02f, [&](float) { happened += "tween "; });
    const Task<> waiting = NoteAsync(stage.Clock, happened);

    stage.Input.Press(0, {1, 2});
    stage.Step(20ms);
    // The press was made before the step but is reported inside it, ahead of everything else. The
    // 20 ms are enough for one fixed update.
    EXPECT_EQ(happened, "touch start input fixed tick update wait tween animate late layout ");

    happened.clear();
    // With time standing still, fixed updates stop while input, updates and layout go on. The
    // scaled clock stays at 20 ms, and the real one goes on to 20 + 40 = 60 ms.
    stage.Clock.TimeScale = 0;
    stage.Step(40ms);
    EXPECT_EQ(happened, "input tick update animate late layout ");
    EXPECT_EQ(stage.Clock.Now(), 20ms);
    EXPECT_EQ(stage.RealClock.Now(), 60ms);
}

TEST(Input, AQuickTapIsSeenDownInOneFrameAndUpInTheNext)
{
    Input input;
    input.Press(4, {1, 1});
    input.Move(4, {2, 2});
    input.Lift(4, {3, 3});

    // Press, move and lift all came before this frame. It shows the press at (1, 1), and the lift
    // is held back for the next frame, so that nobody misses the touch.
    input.BeginFrame();
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Began);
    EXPECT_EQ(input.Touches()[0].Position, (Vec2f{1, 1}));
    input.BeginFrame();
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].Phase, TouchPhase::Ended);
    EXPECT_EQ(input.Touches()[0].Position, (Vec2f{3, 3}));
    input.BeginFrame();
    EXPECT_TRUE(input.Touches().empty());
}

// On a slow phone they would pile up, and press what comes later.
TEST(Input, TapsThatComeBeforeTheFirstIsTakenMeanThatOne)
{
    const auto tap = [](Input& input, int finger)
    {
        input.Press(finger, {1, 1});
        input.Lift(finger, {1, 1});
    };
    struct Case
    {
        std::function<void(Input&)> First;
        std::function<void(Input&)> Second; // a frame later
        int Begun;
    };
    const auto nothing = [](Input&) {};
    // Taps of one finger count once while the first is not yet taken, and another finger counts
    // for itself. A tap a frame later still falls together with the first, whose lift is waiting.
    // A cancelled press does not swallow the tap after it, which makes 2.
    for (const auto& [first, second, begun] :
         {Case{[&](Input& input) { tap(input, 0), tap(input, 0), tap(input, 0); }, nothing, 1},
          {[&](Input& input) { tap(input, 0), tap(input, 1); }, nothing, 2},
          {[&](Input& input) { tap(input, 0); }, [&](Input& input) { tap(input, 0); }, 1},
          {[&](Input& input) {
               input.Press(0, {1, 1});
           },
           [&](Input& input)
           {
               input.Lift(0, {1, 1});
               input.Press(0, {9, 9});
           },
           1},
          // Whoever was interrupted has tapped nothing yet.
          {[&](Input& input) {
               input.Press(0, {1, 1});
           },
           [&](Input& input)
           {
               input.Cancel(0);
               tap(input, 0);
           },
           2}})
    {
        Input input;
        int touches = 0;
        const Connection counted = input.PointerDown.Connect([&](Vec2f) { ++touches; });
        first(input);
        input.BeginFrame();
        second(input);
        // More frames than the events need, so that any tap still queued would be counted and no
        // touch is left over.
        for (int frame = 0; frame < 5; ++frame)
            input.BeginFrame();
        EXPECT_EQ(touches, begun);
        EXPECT_TRUE(input.Touches().empty());
        // A new tap must count again, which shows that the finger was not left blocked.
        tap(input, 0);
        input.BeginFrame();
        EXPECT_EQ(touches, begun + 1);
    }
}

TEST(Tween, ReleasesItsWaitersHoweverItEnds)
{
    struct Waiting
    {
        static Task<> ForAsync(Tween tween) { co_await tween; }
    };
    Stage stage;
    Object& object = stage.Root().AddChild("Object");
    Object& doomed = stage.Root().AddChild("Doomed");
    std::vector<std::string> calls;
    const auto watch = [&](Tween tween, const std::string& name)
    {
        // The name is copied because the callbacks run long after the argument is gone; the list
        // is taken by reference and lives as long as the test.
        return tween.OnComplete([&, name] { calls.push_back(name + " complete"); })
            .OnKill([&, name] { calls.push_back(name + " kill"); });
    };
    const Task<> killed = Waiting::ForAsync(watch(MoveXTo(object, 10, 1).Ease(Ease::Linear), "killed"));
    const Task<> finished = Waiting::ForAsync(watch(MoveYTo(doomed, 10, 1), "finished"));
    stage.Step(500ms);
    // Killing leaves the value where it is, 10 * 0.5 = 5 after half of a linear second, and
    // reports no completion. Finishing jumps to the end and reports both, completion first.
    KillTweens(object);
    EXPECT_TRUE(killed.IsDone());
    EXPECT_FLOAT_EQ(object.LocalPosition.x, 5);
    FinishTweens(doomed);
    EXPECT_TRUE(finished.IsDone());
    EXPECT_FLOAT_EQ(doomed.LocalPosition.y, 10);
    EXPECT_THAT(calls, ElementsAre("killed kill", "finished complete", "finished kill"));

    const Task<> orphaned = Waiting::ForAsync(watch(MoveXTo(doomed, 10, 1), "orphaned"));
    // When the object goes, the waiter is released in the next step, but neither callback is
    // called, so the count stays at 3.
    doomed.Destroy();
    stage.Step(10ms);
    EXPECT_TRUE(orphaned.IsDone());
    EXPECT_EQ(calls.size(), 3u);
}

} // namespace Engine
