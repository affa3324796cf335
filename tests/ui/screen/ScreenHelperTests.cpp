/*
 * Tests the small helpers around the screen: safe areas, global pointer events, frame times, texts
 * for elapsed time, layout of rewards and boxes, and rendering into offscreen channels. The input
 * tests feed presses into an Input and pass them on with BeginFrame followed by Tick. Most of the
 * rest are plain functions checked with fixed numbers. The offscreen tests share a fixture that
 * supplies cameras and figures.
 */
#include "engine/base/FrameClock.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Input.h"
#include "engine/stage/Screen.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "ui/screen/CustomSafeArea.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/FrameTimeTracker.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/OffscreenRenderer.h"
#include "ui/screen/UIUtils.h"

#include <gmock/gmock.h>

#include <optional>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;
using testing::ElementsAre;

TEST(CustomSafeArea, CorrectsOnlyTheModelsThatItKnows)
{
    EXPECT_EQ(CustomSafeArea::GetDeviceSafeAreaOffset("iPhone14,6"), (SafeAreaOffset{-30, 0}));
    EXPECT_EQ(CustomSafeArea::GetDeviceSafeAreaOffset("Google Pixel 6 Pro"), (SafeAreaOffset{0, 60}));
    // Models are compared with regard to case. An unknown one gets the default offset and no
    // error.
    EXPECT_EQ(CustomSafeArea::GetDeviceSafeAreaOffset("iphone14,6"), SafeAreaOffset());
}

TEST(GlobalInput, TellsPlacesFromTheTopAndDropsHandlersOfOnePress)
{
    Engine::Input input;
    const Engine::Screen screen;
    GlobalInputHandler handler(input, screen);
    std::vector<Engine::Vec3f> places;
    int once = 0;
    Engine::Connection late;
    // Filled from inside a handler, when the first press is already being reported.
    std::optional<Engine::Task<>> second;
    const auto down = handler.OnPointerDown.Connect(
        [&](Engine::Vec3f place)
        {
            places.push_back(place);
            if (places.size() == 1)
                second.emplace(handler.AwaitablePointerDown());
        });
    const auto up = handler.OnPointerUp.Connect([&](Engine::Vec3f place) { places.push_back(place); });
    const auto first = handler.OnPointerDownOnce.Connect(
        [&]
        {
            ++once;
            // Connected while the press is being handled, this handler is dropped along with the
            // one that adds it. So the count is still 1 after the second tap.
            late = handler.OnPointerDownOnce.Connect([&] { ++once; });
        });
    const auto tap = [&]
    {
        input.Press(0, {100, 200});
        // BeginFrame takes over what was pressed or lifted, and Tick then reports it. Each change
        // needs both, in this order.
        input.BeginFrame();
        handler.Tick();
        input.Lift(0, {100, 210});
        input.BeginFrame();
        handler.Tick();
    };

    tap();
    // Input counts y from the bottom and the handler from the top: on a screen 1920 high, 200
    // becomes 1720 and 210 becomes 1710.
    EXPECT_THAT(places, ElementsAre(Engine::Vec3f{100, 1720, 0}, Engine::Vec3f{100, 1710, 0}));
    EXPECT_FALSE(second->IsDone()); // the press that is being handled doesn't count
    tap();
    EXPECT_TRUE(second->IsDone());
    EXPECT_EQ(once, 1);
}

TEST(GlobalInput, HearsAFingerAlsoWhileAPalmRestsOnTheScreen)
{
    Engine::Input input;
    const Engine::Screen screen;
    GlobalInputHandler handler(input, screen);
    const auto tick = [&]
    {
        input.BeginFrame();
        handler.Tick();
    };
    // This finger stays down to the end. It must neither fulfil a later wait nor hide the press
    // and lift of finger 1.
    input.Press(0, {0, 800});
    tick();
    const Engine::Task<> next = handler.AwaitablePointerDown();
    std::vector<Engine::Vec3f> lifted;
    const auto up = handler.OnPointerUp.Connect([&](Engine::Vec3f place) { lifted.push_back(place); });
    tick();
    EXPECT_FALSE(next.IsDone()); // the palm has been there before
    input.Press(1, {100, 200});
    tick();
    EXPECT_TRUE(next.IsDone());
    input.Lift(1, {100, 210});
    tick();
    EXPECT_THAT(lifted, ElementsAre(Engine::Vec3f{100, 1710, 0}));
}

TEST(Lists, WaitForAFingerWithTheirNewsButNotForAPalm)
{
    Engine::Stage stage;
    const auto wait = [&](int seconds)
    {
        for (int step = 0; step < seconds * 10; ++step)
            stage.Step(100ms);
    };
    stage.Input.Press(0, {0, 800});
    wait(1);
    // The finger is never lifted. The wait still holds after 3 seconds but gives up on it by the
    // sixth, so a resting palm can't block a list for good.
    const Engine::Task<> calm = UntilNobodyTouches(stage);
    wait(3);
    EXPECT_FALSE(calm.IsDone());
    wait(3);
    EXPECT_TRUE(calm.IsDone());
}

TEST(FrameTimes, AreToldWithThreeDigits)
{
    Engine::FrameClock clock;
    FrameTimeTracker tracker(clock);
    EXPECT_EQ(tracker.GetMetrics().FrameCount, 0);
    // Of 100 sorted frames the first 98 take 16700 microseconds, so P95 gives that value. P99 is
    // the 99th, 250000. The percentiles above it take the last, where 3 seconds are recorded as no
    // more than 1000000.
    for (int frame = 0; frame < 98; ++frame)
        tracker.RecordFrameTime(0.0167f);
    tracker.RecordFrameTime(0.25f);
    tracker.RecordFrameTime(3);
    EXPECT_EQ(tracker.ToString(),
              "FrameTimeTracker: FrameCount=100, P50=16700, P90=16700, P95=16700, P99=250000, "
              "P999=1000000, P9999=1000000, Max=1000000");

    tracker.Reset();
    // The clock has a frame of 16 milliseconds to offer, but Tick takes it only after Start.
    clock.Step(16ms);
    tracker.Tick(); // not started
    EXPECT_EQ(tracker.GetMetrics().Max, 0);
    tracker.Start();
    tracker.Tick();
    EXPECT_EQ(tracker.GetMetrics().FrameCount, 1);
}

TEST(AgoText, CountsInTheLargestUnit)
{
    using std::chrono::days;
    // Units are rounded down, so 23 hours and 59 minutes are "23 h ago". No time at all gives an
    // empty text, and a negative span counts as just now. Exactly 99 days are still counted; one
    // second more is "Long ago".
    const std::pair<Engine::DateTime::Duration, const char*> cases[] = {{0s, ""},
                                                                        {-5s, "Just now"},
                                                                        {59s, "Just now"},
                                                                        {60s, "1 min ago"},
                                                                        {23h + 59min, "23 h ago"},
                                                                        {days(1) + 23h, "1 day ago"},
                                                                        {days(2), "2 days ago"},
                                                                        {days(99), "99 days ago"},
                                                                        {days(99) + 1s, "Long ago"}};
    for (const auto& [span, text] : cases)
        EXPECT_EQ(ToAgoString(span), text);
}

TEST(Rewards, AppearInRowsOfThree)
{
    // The middle comes first, then left and right, 230 apart: 540 - 230 = 310 and 540 + 230 = 770.
    // The fourth opens a new row 230 lower, at 1336 - 230 = 1106, again from the middle.
    EXPECT_THAT(GetRewardSpawnPoints({1080, 1920}, 4),
                ElementsAre(Engine::Vec3f{540, 1336, 0}, Engine::Vec3f{310, 1336, 0},
                            Engine::Vec3f{770, 1336, 0}, Engine::Vec3f{540, 1106, 0}));
}

TEST(Constrained, KeepsWhatFitsInsideTheBox)
{
    // The margin of 4 pushes x from -5 to 4, and y from 95 back to 100 - 20 - 4 = 76.
    EXPECT_EQ(TopLeftConstrained({-5, 95}, {20, 20}, {100, 100}, 4), (Engine::Vec2f{4, 76}));
    // A box of 200 can't fit into 100. The far edge wins, so x becomes 100 - 200 - 4 = -104 and
    // the near edge sticks out.
    EXPECT_EQ(TopLeftConstrained({10, 10}, {200, 20}, {100, 100}, 4), (Engine::Vec2f{-104, 10}));
}

class Offscreen : public testing::Test
{
protected:
    Offscreen()
        : renderer(
              [this]() -> OffscreenRenderSetup&
              {
                  Engine::Object& object = stage.Root().AddChild("Setup");
                  auto& setup = object.Add<OffscreenRenderSetup>();
                  // One camera for each channel, as IsOn uses a channel's number as an index into
                  // them.
                  for (auto* camera :
                       {&setup.avatar1, &setup.avatarAtlas, &setup.pet1, &setup.pet2, &setup.effect1})
                  {
                      *camera = object.AddChild("Camera").Add<Engine::Camera>();
                      (*camera)->Layers = 1u << 7;
                      (*camera)->Size = 3;
                  }
                  return setup;
              })
    {
    }

    Engine::Object& AddFigure()
    {
        Engine::Object& figure = stage.Root().AddChild("Figure");
        figure.Add<Engine::SpriteRenderer>().Picture =
            std::make_shared<Engine::Sprite>(Engine::Sprite{.Size = {400, 200}});
        return figure;
    }

    bool IsOn(RenderChannel channel)
    {
        return stage.Root().FindInTree<OffscreenRenderSetup>()->Cameras()[std::size_t(channel)]->IsEnabled();
    }

    // Declared before the renderer, so it exists when the factory adds the setup to it and
    // outlives the renderer.
    Engine::Stage stage;
    OffscreenRenderer renderer;
};

TEST_F(Offscreen, FitsAnObjectIntoTheView)
{
    Engine::Object& figure = AddFigure(); // 4 by 2 units
    const auto handle = renderer.EnableChannel(RenderChannel::Pet1, figure, true);
    // The view is 6 units wide, twice the camera's Size of 3. The figure's wider side decides: 6 /
    // 4 = 1.5, less 5 percent as a margin.
    EXPECT_FLOAT_EQ(figure.LocalScale.x, 1.5f * 0.95f);
    // Moved to the layer that the cameras see, 1u << 7.
    EXPECT_EQ(figure.Layer, 7);
    EXPECT_TRUE(IsOn(RenderChannel::Pet1));
    EXPECT_FALSE(IsOn(RenderChannel::Pet2));
    EXPECT_THROW(renderer.ChannelToTexture(RenderChannel(5)), Engine::ArgumentOutOfRangeError);
}

TEST_F(Offscreen, OnlyTheLatestHandleSwitchesAChannelOff)
{
    const Engine::Ref<Engine::Object> first = AddFigure();
    const Engine::Ref<Engine::Object> second = AddFigure();
    auto firstHandle = renderer.EnableChannel(RenderChannel::Pet1, *first, true);
    auto secondHandle = renderer.EnableChannel(RenderChannel::Pet1, *second, true);
    // Enabling the channel again destroys the figure that was there. The first handle has lost its
    // hold by then, so dropping it changes nothing, while dropping the second switches the camera
    // off and destroys its figure.
    EXPECT_FALSE(first);
    firstHandle = nullptr;
    EXPECT_TRUE(IsOn(RenderChannel::Pet1));
    EXPECT_TRUE(second);
    secondHandle = nullptr;
    EXPECT_FALSE(IsOn(RenderChannel::Pet1));
    EXPECT_FALSE(second);
}

} // namespace Vorsk::Shared
