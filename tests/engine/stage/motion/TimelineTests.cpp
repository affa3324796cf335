#include "Allocations.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Skeleton.h"
#include "engine/stage/motion/Timeline.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::ElementsAre;

// Moves its object to x = 0 at first and to x = `end` after a second.
Asset<Clip> Walk(float end)
{
    const Curve curve{{{0, 0, end, end}, {1, end, end, end}}};
    return std::make_shared<Clip>(Clip{.Curves = {{"", "LocalPosition.x", curve}}});
}

class TimelineTest : public testing::Test
{
protected:
    TimelineTest()
    {
        for (const char* name : {"early", "late"})
            connections.push_back(player.On(name, [this, name] { heard.push_back(name); }));
        player.Timeline = std::make_shared<Timeline>(Timeline{
            .Seconds = 4,
            .Tracks = {{.Name = "Cat",
                        .Tracks = {{.Name = "Walk",
                                    .Kind = TrackKind::Clip,
                                    .Target = "Cat",
                                    .Parts = {{.Start = 1, .Seconds = 1, .Clip = Walk(10)},
                                              {.Start = 3, .Seconds = 1, .Clip = Walk(20)}}},
                                   {.Name = "Hat",
                                    .Kind = TrackKind::Activation,
                                    .Target = "Cat/Hat",
                                    .Parts = {{.Start = 1, .Seconds = 1}, {.Start = 3, .Seconds = 1}}}}},
                       {.Name = "Calls",
                        .Kind = TrackKind::Signal,
                        .Parts = {{.Start = 1, .Name = "early"}, {.Start = 3, .Name = "late"}}}}});
    }

    Stage stage;
    Object& scene = stage.Root().AddChild("Scene");
    Object& cat = scene.AddChild("Cat");
    Object& hat = cat.AddChild("Hat");
    TimelinePlayer& player = scene.Add<TimelinePlayer>();
    std::vector<std::string> heard;
    std::vector<Connection> connections;
};

} // namespace

TEST_F(TimelineTest, ShowsEveryTrackAndEndsByItself)
{
    const Task<bool> waiting = player.PlayAndWaitAsync(player.Timeline);
    EXPECT_FALSE(hat.IsActive());
    stage.Step(0ms);
    stage.Step(1500ms);
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 5);
    EXPECT_TRUE(hat.IsActive());
    stage.Step(1s);
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 10) << "the last pose of a part that the frame left behind";
    EXPECT_FALSE(hat.IsActive());
    cat.LocalPosition.x = 7;
    stage.Step(100ms);
    EXPECT_EQ(cat.LocalPosition.x, 7) << "between its parts a track leaves its object alone";
    EXPECT_FALSE(waiting.IsDone());

    stage.Step(9s);
    EXPECT_TRUE(waiting.IsDone());
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 20);
    EXPECT_TRUE(hat.IsActive());
    EXPECT_THAT(heard, ElementsAre("early", "late"));
}

TEST_F(TimelineTest, SkippingToTheEndLeavesAllInTheEndPoseSilently)
{
    const Task<bool> waiting = player.PlayAndWaitAsync(player.Timeline);
    player.SetTime(player.Duration());
    EXPECT_TRUE(waiting.IsDone());
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 20);
    EXPECT_TRUE(hat.IsActive());
    EXPECT_TRUE(heard.empty());
}

TEST_F(TimelineTest, MutingCountsFromTheNextPlay)
{
    player.Play();
    player.SetMuted("Cat", true);
    EXPECT_TRUE(player.IsMuted("Cat"));
    player.SetTime(1.5f);
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 5);

    player.Stop();
    player.SetTime(2);
    player.Play();
    EXPECT_FLOAT_EQ(cat.LocalPosition.x, 5);
    EXPECT_THROW(player.SetMuted("Cat/Swim", true), InvalidOperationError);
}

TEST_F(TimelineTest, PlaysOnAnotherObjectThanItsOwn)
{
    Object& dog = scene.AddChild("Dog");
    player.Bind("Cat/Walk", dog);
    player.SetTime(2);
    EXPECT_FLOAT_EQ(dog.LocalPosition.x, 10);
    EXPECT_EQ(cat.LocalPosition.x, 0);
}

// As the feeding bowl does: from its last signal back to its first.
TEST_F(TimelineTest, AHandlerMayStopMuteAndRepeat)
{
    const auto repeated = player.On("late",
                                    [&]
                                    {
                                        player.Stop();
                                        player.SetMuted("Cat/Hat", true);
                                        player.SetTime(1);
                                        player.Play();
                                    });
    player.Play();
    stage.Step(0ms);
    for (int second = 0; second < 7; ++second)
        stage.Step(1s);
    EXPECT_THAT(heard, ElementsAre("early", "late", "late", "late"));
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(TimelineTest, HasItsSoundsPlayedUnlessTheyAreMuted)
{
    Timeline heard;
    heard.Seconds = 2;
    heard.Tracks = {{.Name = "Voice", .Kind = TrackKind::Sound, .Parts = {{.Start = 1, .Name = "purr"}}}};
    player.Timeline = std::make_shared<Timeline>(heard);
    std::vector<std::string> sounds;
    const auto started =
        player.SoundStarted.Connect([&](const std::string& name) { sounds.push_back(name); });
    const auto play = [&]
    {
        player.Play();
        stage.Step(1s);
        stage.Step(1s);
    };
    play();
    EXPECT_THAT(sounds, ElementsAre("purr"));
    player.SetMuted("Voice", true);
    play();
    EXPECT_THAT(sounds, ElementsAre("purr"));
}

TEST_F(TimelineTest, SwitchingOffReleasesWhoWaits)
{
    const Task<bool> waiting = player.PlayAndWaitAsync(player.Timeline);
    scene.SetActive(false);
    EXPECT_TRUE(waiting.IsDone());
    scene.SetActive(true);
    EXPECT_FALSE(player.IsPlaying());
}

class FigureTimeline : public testing::Test
{
protected:
    // The order of the components must not matter.
    FigureTimeline()
    {
        SkeletonData data;
        for (const char* name : {"Eat", "Sleep"})
        {
            SkeletonAnimation& animation = data.Animations.emplace_back();
            animation.Name = name;
            animation.Seconds = 1;
            animation.Events = {{0, name, false}};
        }
        const auto figures = std::make_shared<SkeletonData>(std::move(data));
        early.Data = figures;
        late.Data = figures;
        std::vector<TimelineTrack> tracks;
        for (const char* target : {"Early", "Late"})
            tracks.push_back({.Name = target,
                              .Kind = TrackKind::Skeleton,
                              .Target = target,
                              .Parts = {{.Start = 1, .Seconds = 2, .Name = "Eat", .Loops = true},
                                        {.Start = 3, .Seconds = 1, .Name = "Sleep"}}});
        player.Timeline = std::make_shared<Timeline>(Timeline{.Seconds = 60, .Tracks = std::move(tracks)});
    }

    Stage stage;
    Object& scene = stage.Root().AddChild("Scene");
    Skeleton& early = scene.AddChild("Early").Add<Skeleton>();
    TimelinePlayer& player = scene.Add<TimelinePlayer>();
    Skeleton& late = scene.AddChild("Late").Add<Skeleton>();
};

TEST_F(FigureTimeline, KeepsFiguresInStep)
{
    int meals = 0;
    const auto eating = late.On("Eat", [&] { ++meals; });
    player.Play();
    stage.Step(0ms);
    stage.Step(900ms);
    EXPECT_FALSE(early.Current());
    for (const auto& [step, animation, time] :
         {std::tuple(300ms, "Eat", 0.2f), {500ms, "Eat", 0.7f}, {1500ms, "Sleep", 0.2f}})
    {
        stage.Step(step);
        for (const Skeleton* figure : {&early, &late})
        {
            SCOPED_TRACE(figure->Owner().Name + " " + animation);
            ASSERT_TRUE(figure->Current());
            EXPECT_EQ(figure->Current()->Name, animation);
            EXPECT_NEAR(figure->Current()->Time, time, 1e-4);
        }
    }
    EXPECT_EQ(meals, 1);

    player.SetTime(2.5f);
    EXPECT_EQ(late.Current()->Name, "Eat");
    EXPECT_NEAR(late.Current()->Time, 1.5f, 1e-4);
}

TEST_F(FigureTimeline, PlayingAllocatesNothing)
{
    Timeline timeline = *player.Timeline;
    timeline.Tracks.push_back({.Name = "Walk",
                               .Kind = TrackKind::Clip,
                               .Target = "Early",
                               .Parts = {{.Seconds = 60, .Clip = Walk(10), .Loops = true}}});
    player.Play(std::make_shared<Timeline>(std::move(timeline)));
    stage.Step(5s);
    const std::size_t before = AllocationCount();
    for (int frame = 0; frame < 200; ++frame)
        stage.Step(16ms);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_TRUE(player.IsPlaying());
}

} // namespace Engine
