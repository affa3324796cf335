#include "engine/base/Device.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/WindowMouse.h"

#include <SDL_events.h>
#include <SDL_video.h>

#include <future>
#include <utility>
#include <vector>

namespace Engine
{

namespace
{

void Tell(SDL_WindowEventID change)
{
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(change);
    SDL_PushEvent(&event);
}
void Tell(SDL_EventType change)
{
    SDL_Event event{.type = static_cast<Uint32>(change)};
    SDL_PushEvent(&event);
}

class Witness : public Component
{
public:
    std::vector<Vec2f> Sizes; // of the screen, each time it was drawn

    void OnDraw(RenderQueue&, const DrawPlace&) override { Sizes.push_back(Stage().Screen.Size); }
};
BOOST_DESCRIBE_STRUCT(Witness, (), ())

std::shared_ptr<Texture> ReadPicture(int halvings)
{
    auto picture = std::make_shared<Texture>(8 >> halvings, 8 >> halvings);
    picture->Change();
    return picture;
}

} // namespace

TEST_F(ScreenTest, TheGameStandsStillWhileThePlayerLooksElsewhere)
{
    std::vector<bool> heard;
    const Connection focus =
        stage.Screen.FocusChanged.Connect([&](bool hasFocus) { heard.push_back(hasFocus); });
    window->RunFrame(stage, *renderer);
    stage.Input.Press(0, {10, 10});
    window->RunFrame(stage, *renderer);
    const auto frames = stage.RealClock.Frame();

    Tell(SDL_WINDOWEVENT_FOCUS_LOST);
    Tell(SDL_WINDOWEVENT_FOCUS_LOST);
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_TRUE(window->RunFrame(stage, *renderer));
    EXPECT_EQ(stage.RealClock.Frame(), frames);

    Tell(SDL_WINDOWEVENT_FOCUS_GAINED);
    for (int frame = 0; frame < 3 && stage.RealClock.Frame() == frames; ++frame) // a wait may end between
        window->RunFrame(stage, *renderer);
    EXPECT_EQ(stage.RealClock.Frame(), frames + 1);
    EXPECT_EQ(heard, (std::vector{false, true}));
}

// Or one that is left on a table is empty in the morning.
TEST_F(ScreenTest, ThePhoneMaySleepWhileNobodyPlays)
{
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

// Phones tell that they go to sleep, and of the focus before, after or not at all.
TEST_F(ScreenTest, TheGameStandsStillWhileThePhoneSleeps)
{
    std::vector<bool> heard;
    const Connection focus =
        stage.Screen.FocusChanged.Connect([&](bool hasFocus) { heard.push_back(hasFocus); });
    const auto expect = [&](const std::vector<bool>& changes)
    {
        for (int frame = 0; frame < 3; ++frame) // a wait may end between
            window->RunFrame(stage, *renderer);
        EXPECT_EQ(std::exchange(heard, {}), changes);
    };
    Tell(SDL_APP_WILLENTERBACKGROUND);
    expect({false});
    Tell(SDL_APP_DIDENTERFOREGROUND);
    expect({true});

    Tell(SDL_APP_WILLENTERBACKGROUND);
    Tell(SDL_WINDOWEVENT_FOCUS_LOST);
    expect({false});
    Tell(SDL_APP_DIDENTERFOREGROUND);
    expect({});
    Tell(SDL_WINDOWEVENT_FOCUS_GAINED);
    expect({true});
}

TEST_F(ScreenTest, WhoeverClosesTheGameLeavesIt)
{
    Window closed({.FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    bool isLeft = false;
    const Connection focus = stage.Screen.FocusChanged.Connect([&](bool hasFocus) { isLeft = !hasFocus; });
    SDL_Event quit{.type = SDL_QUIT};
    SDL_PushEvent(&quit);
    closed.Run(stage, drawing);
    EXPECT_TRUE(isLeft);
}

TEST_F(ScreenTest, TheGameBeginsWithAWholePictureAndSoItGoesOnWhenTheContextWasLost)
{
    Window fresh({.FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    std::promise<void> disk;
    std::shared_future<void> spins;
    const auto read = [&spins](int halvings)
    {
        spins.wait();
        return ReadPicture(halvings);
    };
    stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture =
        std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(8, 8, read)});
    for (const bool isLost : {false, true})
    {
        disk = {};
        spins = disk.get_future();
        if (isLost)
        {
            SDL_Event reset{.type = SDL_RENDER_DEVICE_RESET};
            SDL_PushEvent(&reset);
        }
        const FrameClock::Duration start = stage.Clock.Now();
        for (int frame = 0; frame < 3; ++frame)
            fresh.RunFrame(stage, drawing);
        EXPECT_EQ(stage.Clock.Now(), start);

        disk.set_value();
        while (drawing.LastFrame().MissingPictures > 0)
            fresh.RunFrame(stage, drawing);
        EXPECT_EQ(stage.Clock.Now(), start);
        fresh.RunFrame(stage, drawing);
        EXPECT_GT(stage.Clock.Now(), start);
    }
}

TEST_F(ScreenTest, AWindowThatIsUncoveredInTheBackgroundGetsItsWholePicture)
{
    Window uncovered({.FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    std::promise<void> disk;
    const auto read = [spins = disk.get_future().share()](int halvings)
    {
        spins.wait();
        return ReadPicture(halvings);
    };
    uncovered.RunFrame(stage, drawing);
    stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture =
        std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(8, 8, read)});
    Tell(SDL_WINDOWEVENT_FOCUS_LOST);
    Tell(SDL_WINDOWEVENT_EXPOSED);
    uncovered.RunFrame(stage, drawing);
    EXPECT_EQ(drawing.LastFrame().Holes, 1);

    disk.set_value();
    for (int frame = 0; frame < 50 && drawing.LastFrame().Holes > 0; ++frame)
        uncovered.RunFrame(stage, drawing);
    EXPECT_EQ(drawing.LastFrame().Holes, 0);
}

TEST_F(ScreenTest, AWindowThatGrowsInTheBackgroundIsDrawnInItsNewSize)
{
    Window grown({.Size = {300, 600}, .FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    grown.RunFrame(stage, drawing);
    std::vector<Vec2f>& drawn = stage.Root().AddChild("Witness").Add<Witness>().Sizes;
    const Connection growth = stage.Screen.FocusChanged.Connect(
        [](bool) { SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 400, 700); });
    Tell(SDL_WINDOWEVENT_FOCUS_LOST);
    Tell(SDL_WINDOWEVENT_EXPOSED);
    for (int frame = 0; frame < 3; ++frame)
        grown.RunFrame(stage, drawing);
    EXPECT_EQ(drawn.back(), (Vec2f{400, 700}));
}

// What lay under them lies elsewhere then.
TEST_F(ScreenTest, FingersLetGoWhenTheWindowChanges)
{
    Window folded({.FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    folded.RunFrame(stage, drawing);
    MoveMouse(SDL_MOUSEBUTTONDOWN, {10, 10}, stage.Screen);
    for (int frame = 0; frame < 3; ++frame)
        folded.RunFrame(stage, drawing);
    ASSERT_TRUE(stage.Input.Find(0));
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 400, 700);
    folded.RunFrame(stage, drawing);
    ASSERT_TRUE(stage.Input.Find(0));
    EXPECT_EQ(stage.Input.Find(0)->Phase, TouchPhase::Canceled);
    MoveMouse(SDL_MOUSEBUTTONUP, {10, 10}, stage.Screen);
    folded.RunFrame(stage, drawing);
    EXPECT_FALSE(stage.Input.Find(0));
}

TEST_F(ScreenTest, TheDeviceSaysWhatCoversTheScreen)
{
    ScriptedDevice device;
    device.Margins = {{0, 34}, {0, 50}};
    Window covered({.Size = {300, 600}, .Device = &device, .FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    covered.RunFrame(stage, drawing);
    EXPECT_EQ(stage.Screen.SafeMin, (Vec2f{0, 34}));
    EXPECT_EQ(stage.Screen.SafeMax, (Vec2f{300, 550}));
}

// On a small laptop the title, its cross and the tabs of home would lie outside.
TEST_F(ScreenTest, AWindowOpensWithinTheDesktop)
{
    Window small({.Size = {5400, 9600}, .FitsDesktop = true, .FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    small.RunFrame(stage, drawing);
    SDL_Rect desktop;
    ASSERT_EQ(SDL_GetDisplayUsableBounds(0, &desktop), 0);
    EXPECT_LT(stage.Screen.Size.y, 0.9f * float(desktop.h));
    EXPECT_NEAR(stage.Screen.Size.x / stage.Screen.Size.y, 0.5625f, 0.01f);
}

} // namespace Engine
