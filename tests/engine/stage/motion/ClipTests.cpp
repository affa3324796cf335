/*
 * Checks how a ClipPlayer moves the fields of its object and the objects below, calls events by
 * name and tells a waiting task how playing ended. The fixture puts the player on a panel with a
 * labelled picture beneath it and notes each event it hears. Tests build clips in place, play them
 * and step the stage by chosen times, so the clip time at each check is known exactly. Clips that
 * set no length last one second.
 */
#include "Allocations.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Clip.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::ElementsAre;

// Both keys have the slope of the straight line between them, so the curve is even: from 10 to 20
// it gives 12.5 at 0.25. The keys are one second apart, which is why the slope is just the
// difference.
ClipCurve Line(std::string target, std::string field, float from, float to)
{
    const float slope = to - from;
    return {std::move(target), std::move(field), {{{0, from, slope, slope}, {1, to, slope, slope}}}};
}

class ClipTest : public testing::Test
{
protected:
    ClipTest()
    {
        // Otherwise the player could begin by itself in the first frame, before a test has chosen
        // its clip.
        player.PlaysAutomatically = false;
        for (const char* name : {"start", "middle", "end"})
            connections.push_back(player.On(name, [this, name](bool) { heard.push_back(name); }));
    }

    static Asset<Clip> Make(Clip clip) { return std::make_shared<Clip>(std::move(clip)); }

    Stage stage;
    Object& panel = stage.Root().AddChild("Panel");
    Object& label = panel.AddChild("Label");
    SpriteRenderer& picture = label.Add<SpriteRenderer>();
    ClipPlayer& player = panel.Add<ClipPlayer>();
    std::vector<std::string> heard;
    // Kept for the length of the test, so the handlers stay connected. Being the last member, they
    // go before the list they write to.
    std::vector<Connection> connections;
};

} // namespace

TEST_F(ClipTest, MovesNumbersPicturesAndActivity)
{
    const auto first = std::make_shared<Sprite>();
    const auto second = std::make_shared<Sprite>();
    // An empty target is the player's own object. The field "Tnt" does not exist, and the other
    // curves must work in spite of it.
    player.Play(
        Make({.Curves = {Line("", "LocalPosition.y", 10, 20), Line("Label", "SpriteRenderer.Tint.a", 0, 1),
                         Line("Label", "SpriteRenderer.SortingOrder", 0, 10), Line("Label", "Active", 1, 0),
                         Line("Label", "SpriteRenderer.Tnt.a", 0, 1)},
              .Pictures = {{"Label", {0, 0.5f}, {first, second}}}}));
    EXPECT_EQ(panel.LocalPosition.y, 10) << "the first pose is there at once";
    EXPECT_EQ(picture.Picture, first);

    stage.Step(0ms);
    stage.Step(250ms);
    EXPECT_FLOAT_EQ(panel.LocalPosition.y, 12.5f);
    EXPECT_FLOAT_EQ(picture.Tint.a, 0.25f);
    // A whole number is rounded: a quarter of 10 is 2.5 and becomes 3.
    EXPECT_EQ(picture.SortingOrder, 3);
    // The curve for activity stands at 0.75 here and counts as active; at its end it is 0.
    EXPECT_TRUE(label.IsActive());

    stage.Step(2s);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_FLOAT_EQ(panel.LocalPosition.y, 20) << "the last pose stays";
    EXPECT_EQ(picture.Picture, second);
    EXPECT_FALSE(label.IsActive());
}

TEST_F(ClipTest, CallsEachEventOnceAPass)
{
    const std::vector<ClipEvent> events{{0, "start"}, {0.5f, "middle"}, {1, "end"}};
    player.Play(Make({.Loops = true, .Events = events}));
    // The times reached are 0, 0.5, 0.5 and 0.9. Standing still on 0.5 does not call "middle"
    // again.
    for (const auto time : {0ms, 500ms, 0ms, 400ms})
        stage.Step(time);
    EXPECT_THAT(heard, ElementsAre("start", "middle"));

    heard.clear();
    // From 0.9 to 2.6 the clip passes its end twice, and events come in order of time, the end of
    // one pass before the start of the next.
    stage.Step(1700ms);
    EXPECT_THAT(heard, ElementsAre("end", "start", "middle", "end", "start", "middle"));

    heard.clear();
    player.Play(Make({.Events = events}));
    // A jump calls nothing it skips, so only "end" is left.
    player.SetTime(0.7f);
    stage.Step(5s);
    EXPECT_THAT(heard, ElementsAre("end"));
}

TEST_F(ClipTest, AHandlerMayPlayTheNextClip)
{
    const auto next = Make({.Seconds = 2, .Events = {{0, "end"}}});
    const auto swap = player.On("middle", [&](bool) { player.Play(next); });
    // Both events share one time. Once the handler of the first has swapped the clip, the second
    // is no longer called.
    player.Play(Make({.Events = {{0.5f, "middle"}, {0.5f, "start"}}}));
    stage.Step(0ms);
    stage.Step(3s);
    EXPECT_THAT(heard, ElementsAre("middle"));
    EXPECT_EQ(player.Default, next);
    // The rest of the three seconds was not passed on to the new clip, so its event at 0 comes
    // only now.
    stage.Step(0ms);
    EXPECT_THAT(heard, ElementsAre("middle", "end"));
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(ClipTest, PlayGoesOnOrStartsAgain)
{
    player.Default = Make({});
    player.Clips["Show"] = Make({});
    // Plays the default clip to its middle, does what is asked and answers the clip time: 0.5 if
    // playing went on, 0 if it began again.
    const auto half = [&](auto play)
    {
        player.Stop();
        player.Play();
        stage.Step(500ms);
        play();
        return player.Time();
    };
    EXPECT_FLOAT_EQ(half([&] { player.Play(); }), 0.5f);
    EXPECT_FLOAT_EQ(half([&] { player.Play("Show"); }), 0);
    EXPECT_FLOAT_EQ(half([&] { player.Play(player.Default); }), 0);
    EXPECT_FLOAT_EQ(half([&] { player.Stop(), player.Play(); }), 0);
}

TEST_F(ClipTest, EveryEndTellsWhoWaitsWhetherTheClipWentThrough)
{
    const auto clip = Make({});
    struct End
    {
        const char* Name;
        bool WentThrough;
        std::function<void()> Come;
    };
    const End ends[] = {{"its end", true, [&] { stage.Step(1s); }},
                        {"stop", false, [&] { player.Stop(); }},
                        {"another clip", false, [&] { player.Play(Make({})); }},
                        {"switched off", false, [&] { panel.SetActive(false); }},
                        {"inactive from the start", false, [&] {}},
                        {"destroyed", false, [&] { panel.Destroy(); }}};
    for (const End& end : ends)
    {
        std::optional<bool> wentThrough;
        // The coroutine uses the captures of this lambda after it has been suspended, so the
        // lambda needs a name and must outlive the task.
        const auto wait = [&]() -> Task<> { wentThrough = co_await player.PlayAndWaitAsync(clip); };
        const Task<> waiting = wait();
        stage.Step(10ms);
        // Only an inactive panel ends the wait before anything else happens.
        EXPECT_EQ(waiting.IsDone(), !panel.IsActive()) << end.Name;
        end.Come();
        // The answer is there as soon as the cause has happened, with no further frame.
        EXPECT_EQ(wentThrough, end.WentThrough) << end.Name;
        // Leaves the panel inactive after "switched off", which is what the next case starts from.
        // The std::string makes this a comparison of letters, not of addresses.
        panel.SetActive(end.Name != std::string("switched off"));
    }
}

TEST_F(ClipTest, TakesAsLongAsADelayOfItsLength)
{
    stage.Step(16ms);
    const Task<> waiting = stage.Clock.DelayAsync(500ms);
    const Task<bool> playing = player.PlayAndWaitAsync(Make({.Seconds = 0.5f}));
    // Forty frames are 640 ms. Both should end in the same one, the 32nd, at 512 ms.
    for (int frame = 0; frame < 40; ++frame)
    {
        stage.Step(16ms);
        EXPECT_EQ(playing.IsDone(), waiting.IsDone()) << frame;
    }
}

TEST_F(ClipTest, PlayingAllocatesNothing)
{
    player.Play(Make({.Loops = true, .Curves = {Line("Label", "SpriteRenderer.Tint.a", 0, 1)}}));
    stage.Step(16ms);
    // Counted after the first frame, so what starting a clip allocates is left out. The 200 frames
    // are 3.2 seconds and include several loops.
    const std::size_t before = AllocationCount();
    for (int frame = 0; frame < 200; ++frame)
        stage.Step(16ms);
    EXPECT_EQ(AllocationCount(), before);
}

} // namespace Engine
