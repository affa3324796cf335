#include "Allocations.h"
#include "engine/base/Files.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/motion/Skeleton.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;
using testing::AllOf;
using testing::HasSubstr;

Asset<Sprite> Picture(float size)
{
    return std::make_shared<Sprite>(Sprite{.Size = {size, size}});
}

// One bone that rises by 100 pixels a second, in animations of one, two and three seconds.
Asset<SkeletonData> Riser()
{
    SkeletonData data;
    data.Name = "riser";
    data.Bones.emplace_back().Name = "Root";
    Slot& slot = data.Slots.emplace_back();
    slot.Name = "Body";
    slot.Bone = "Root";
    slot.Picture = "Plain";
    slot.Material = "Fur";
    for (const auto& [name, size] : {std::pair("Small", 10.0f), {"Big", 100.0f}, {"Huge", 1000.0f}})
    {
        Skin& skin = data.Skins.emplace_back();
        skin.Name = name;
        skin.Pictures["Body/Plain"].Picture = Picture(size);
    }
    for (const auto& [name, seconds] : {std::pair("One", 1.0f), {"Two", 2.0f}, {"Three", 3.0f}})
    {
        SkeletonAnimation& animation = data.Animations.emplace_back();
        animation.Name = name;
        animation.Seconds = seconds;
        animation.Events = {{0, "start", false}, {seconds, "end", false}};
        BoneCurve& curve = animation.Curves.emplace_back();
        curve.Target = "Root";
        curve.Field = "Position.y";
        curve.Curve.Keys = {{0, 0, 100, 100}, {seconds, seconds * 100, 100, 100}};
    }
    Link(data, "riser.json");
    return std::make_shared<SkeletonData>(std::move(data));
}

class Skeletons : public testing::Test
{
protected:
    Skeletons() { figure.Data = Riser(); }

    void Pass(FrameClock::Duration time)
    {
        for (; time > 0ms; time -= 100ms)
            stage.Step(100ms);
    }

    // Notes what becomes of an entry.
    std::shared_ptr<TrackEntry> Watch(std::shared_ptr<TrackEntry> entry)
    {
        _connections.push_back(
            entry->Completed.Connect([this, name = entry->Name] { log += name + " completed "; }));
        _connections.push_back(entry->Ended.Connect([this, name = entry->Name] { log += name + " ended "; }));
        return entry;
    }

    // How far the pose has risen, in seconds of an animation.
    float Height() const { return figure.BoneWorld("Root").Origin.y; }

    std::vector<Vertex> Drawn()
    {
        RenderQueue queue;
        stage.Draw(queue);
        return {queue.Vertices().begin(), queue.Vertices().end()};
    }

    Stage stage;
    Skeleton& figure = stage.Root().AddChild("Figure").Add<Skeleton>();
    std::string log;

private:
    std::vector<Connection> _connections;
};

TEST_F(Skeletons, TellHowAnAnimationEnded)
{
    struct Case
    {
        const char* Name;
        std::function<void()> Do;
        const char* Log;
        float Height;
    };
    const Case cases[] = {
        {"it plays to its end and stays there", [&] { Watch(figure.Play("One", false)); },
         "One completed One ended ", 1},
        {"it loops", [&] { Watch(figure.Play("One", true)); }, "", 0.5f},
        {"another replaces it",
         [&]
         {
             Watch(figure.Play("Two", false));
             Pass(500ms);
             figure.Play("Three", false);
         },
         "Two ended ", 2.5f},
        {"it is frozen",
         [&]
         {
             const auto entry = Watch(figure.Play("One", true));
             entry->Time = 0.1f;
             entry->TimeScale = 0;
         },
         "", 0.1f},
        {"it is frozen at its end",
         [&]
         {
             const auto entry = Watch(figure.Play("Two", false));
             entry->Time = entry->Duration;
             entry->TimeScale = 0;
         },
         "", 2},
        {"it is stopped",
         [&]
         {
             Watch(figure.Play("Three", false));
             Pass(500ms);
             figure.Stop();
         },
         "Three ended ", 0.5f},
        {"the next one waits for its end",
         [&]
         {
             Watch(figure.Play("Two", false));
             Watch(figure.Queue("One", true));
         },
         "Two completed Two ended ", 0.5f},
        {"the next one starts some time after it",
         [&]
         {
             Watch(figure.Play("Two", false));
             figure.Queue("Three", true, 0.5f);
         },
         "Two ended ", 2},
        {"the next one starts before its end",
         [&]
         {
             Watch(figure.Play("Three", false));
             figure.Queue("Three", true, -1.5f);
         },
         "Three ended ", 1},
        {"the next one waits for the end of the round",
         [&]
         {
             const auto entry = Watch(figure.Play("One", true));
             entry->Time = 1.2f;
             figure.Queue("Three", true);
         },
         "One ended ", 1.7f},
    };
    for (const Case& test : cases)
        for (const FrameClock::Duration frame : {100ms, 2500ms})
        {
            SCOPED_TRACE(test.Name);
            figure.Stop();
            log.clear();
            test.Do();
            for (FrameClock::Duration time{}; time < 2500ms; time += frame)
                stage.Step(frame);
            EXPECT_EQ(log, test.Log);
            EXPECT_NEAR(Height(), test.Height, 0.001f);
        }
}

TEST_F(Skeletons, LetHandlersPlayTheNextAnimation)
{
    const auto first = Watch(figure.Play("One", false));
    const Connection completed = first->Completed.Connect([&] { Watch(figure.Play("Two", true)); });
    Pass(1100ms);
    EXPECT_EQ(log, "One completed One ended ");
    EXPECT_EQ(figure.Current()->Name, "Two");

    // Whoever waits for the end of a turn gets it also when a step replaces it, and has the last word.
    const auto turn = figure.Play("One", false);
    const Connection ended = turn->Ended.Connect([&] { figure.Play("Three", true); });
    figure.Play("Two", false);
    EXPECT_EQ(figure.Current()->Name, "Three");
}

Task<> PlayAsync(Skeleton& figure, std::string animation, std::string& log)
{
    co_await figure.PlayAndWaitAsync(animation);
    log += animation + " ";
}

TEST_F(Skeletons, NeverResumeWhoWaitsForAReplacedAnimation)
{
    figure.Start(PlayAsync(figure, "Two", log));
    Pass(500ms);
    figure.Start(PlayAsync(figure, "One", log));
    Pass(5000ms);
    EXPECT_EQ(log, "One ");

    figure.Start(PlayAsync(figure, "Two", log));
    figure.Owner().Destroy();
    Pass(5000ms);
    EXPECT_EQ(log, "One ");
}

TEST_F(Skeletons, RaiseEachEventOncePerRound)
{
    const Connection start = figure.On("start", [&] { log += "start "; });
    const Connection end = figure.On("end", [&] { log += "end "; });
    figure.Play("One", true);
    for (const FrameClock::Duration frame : {0ms, 300ms, 700ms, 1200ms, 0ms})
        stage.Step(frame);
    EXPECT_EQ(log, "start end start end start ");

    log.clear();
    const Connection replace = figure.On("start", [&] { figure.Play("Two", true); });
    figure.Play("One", true);
    EXPECT_NO_THROW(stage.Step(5000ms));
    EXPECT_EQ(log, "start ");
}

TEST_F(Skeletons, WearTheLastOfTheirSkins)
{
    const auto width = [&] { return figure.Bounds().Max.x - figure.Bounds().Min.x; };
    stage.Step(0ms);
    EXPECT_FLOAT_EQ(width(), 0.1f);
    figure.SetSkins(std::vector<std::string>{"Big", "Huge", "Unknown"});
    EXPECT_FLOAT_EQ(width(), 10);
    figure.SetSkins({});
    EXPECT_FLOAT_EQ(width(), 0.1f);
}

TEST_F(Skeletons, AreRecolouredByMaterialUntilThatIsCleared)
{
    figure.Tint = {0.5f, 0.5f, 0.5f, 1};
    figure.SetMaterialColor("Fur", {8, 8, 5, 1});
    figure.SetMaterialColor("Wool", {0, 0, 0, 1});
    EXPECT_EQ(Drawn().front().Light, (Color{4, 4, 2.5f, 1}));
    figure.ClearMaterialColors();
    EXPECT_EQ(Drawn().front().Light, (Color{0.5f, 0.5f, 0.5f, 1}));
}

TEST_F(Skeletons, AskForNoMemoryInSteadyFrames)
{
    figure.Play("One", true);
    RenderQueue queue;
    const auto frame = [&]
    {
        stage.Step(16ms);
        queue.Clear();
        stage.Draw(queue);
        queue.Sort();
    };
    frame();
    const std::size_t before = AllocationCount();
    for (int count = 0; count < 200; ++count)
        frame();
    EXPECT_EQ(AllocationCount(), before);
}

TEST_F(Skeletons, LeaveTheirShadowsOnTheGround)
{
    SkeletonData data = *Riser();
    Bone& ground = data.Bones.emplace_back();
    ground.Name = "Ground";
    ground.Position = {30, 0};
    ground.StaysDown = true;
    Link(data, "riser.json");
    figure.Data = std::make_shared<SkeletonData>(data);
    figure.Lift = 2;
    figure.Lean = 10;
    stage.Step({});
    EXPECT_FLOAT_EQ(Height(), 2);
    EXPECT_NEAR(figure.BoneWorld("Root").Rotation().z, 10, 0.001f);
    EXPECT_FLOAT_EQ(figure.BoneWorld("Ground").Origin.x, 0.3f);
    EXPECT_FLOAT_EQ(figure.BoneWorld("Ground").Origin.y, 0);
}

TEST_F(Skeletons, RepeatOnlyTheEndOfSomeAnimations)
{
    SkeletonData data = *figure.Data;
    data.Animations[1].RepeatFrom = 1.5f; // "Two"
    data.Animations[1].Events = {{0.2f, "start", false}, {1.7f, "end", false}};
    figure.Data = std::make_shared<SkeletonData>(data);
    const auto starts = figure.On("start", [this] { log += "start "; });
    const auto ends = figure.On("end", [this] { log += "end "; });
    figure.Play("Two", true);
    Pass(1100ms);
    for (int round = 0; round < 3; ++round)
    {
        Pass(500ms);
        EXPECT_NEAR(Height(), 1.6f, 0.01f);
    }
    Pass(200ms);
    EXPECT_NEAR(Height(), 1.8f, 0.01f);
    EXPECT_EQ(log, "start end end end ");
    figure.Queue("One", false);
    Pass(400ms);
    EXPECT_EQ(figure.Current()->Name, "One") << "after this round";
}

TEST_F(Skeletons, GlideFromOneAnimationIntoTheNext)
{
    SkeletonData data = *figure.Data;
    data.BlendSeconds = 0.4f;
    figure.Data = std::make_shared<SkeletonData>(data);
    figure.Play("Three", false);
    Pass(2s);
    EXPECT_FLOAT_EQ(Height(), 2) << "nothing to come from";
    figure.Play("One", false)->TimeScale = 0;
    EXPECT_FLOAT_EQ(Height(), 2);
    Pass(200ms);
    EXPECT_FLOAT_EQ(Height(), 1);
    Pass(200ms);
    EXPECT_FLOAT_EQ(Height(), 0);
}

class SkeletonFiles : public testing::Test
{
protected:
    SkeletonFiles()
    {
        assets.SetLoader<Sprite>([](const std::string&) { return Picture(10); }, Picture(1));
    }

    Assets assets;
    Stage stage;
};

TEST_F(SkeletonFiles, PlayAllTheirAnimations)
{
    AddSkeletons(assets, "content");
    AddStyles(assets, "content");
    for (const auto& file : std::filesystem::directory_iterator("content/skeletons"))
    {
        SCOPED_TRACE(file.path());
        auto& figure = stage.Root().AddChild("Figure").Add<Skeleton>();
        ASSERT_NO_THROW(figure.Data = assets.Get<SkeletonData>(file.path().stem()));
        EXPECT_FALSE(figure.Data->Animations.empty());
        for (const SkeletonAnimation& animation : figure.Data->Animations)
        {
            const auto entry = figure.Play(animation.Name, false);
            bool isDone = false;
            const Connection completed = entry->Completed.Connect([&] { isDone = true; });
            stage.Step(FrameClock::Seconds(animation.Seconds + 0.01f));
            EXPECT_TRUE(isDone) << animation.Name;
        }
    }
}

TEST_F(SkeletonFiles, ThatNameMissingThingsAreRefusedWithAllMistakes)
{
    const std::filesystem::path content = std::filesystem::path(testing::TempDir()) / "skeleton-files";
    std::filesystem::create_directories(content / "skeletons");
    WriteFileSafely(content / "skeletons" / "broken.json", R"({
        "Bones": [{ "Name": "Arm", "Parent": "Body" }],
        "Slots": [{ "Name": "Hand", "Bone": "Arm", "Picture": "Glove" }],
        "Animations": [{ "Name": "Wave", "Curves": [{ "Target": "Arm", "Field": "Size" }] }]
    })");
    AddSkeletons(assets, content);
    try
    {
        assets.Get<SkeletonData>("broken");
        FAIL() << "was loaded";
    }
    catch (const ContentError& error)
    {
        EXPECT_THAT(error.what(), AllOf(HasSubstr("skeletons/broken.json: bone \"Arm\" names \"Body\""),
                                        HasSubstr("\"Hand/Glove\""), HasSubstr("\"Size\"")));
    }

    // Its placeholder can be seen, and refuses animations with an error that can be caught.
    auto& figure = stage.Root().AddChild("Figure").Add<Skeleton>();
    figure.Data = assets.Load<SkeletonData>("broken");
    EXPECT_THROW(figure.Play("Wave", true), InvalidOperationError);
    RenderQueue queue;
    stage.Draw(queue);
    EXPECT_EQ(queue.Vertices().size(), 4u);
}

} // namespace

} // namespace Engine
