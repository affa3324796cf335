#include "engine/base/Device.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/SpriteRenderer.h"

#include <SDL_events.h>

#include <future>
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

TEST_F(ScreenTest, TheGameBeginsWithAWholePicture)
{
    Window fresh({.FramesPerSecond = 0, .WaitsForScreen = false});
    Renderer drawing;
    std::promise<void> reached;
    const auto read = [&reached](int halvings)
    {
        reached.get_future().wait();
        return std::make_shared<Texture>(8 >> halvings, 8 >> halvings);
    };
    stage.Root().AddChild("Picture").Add<SpriteRenderer>().Picture =
        std::make_shared<Sprite>(Sprite{.Texture = std::make_shared<Texture>(8, 8, read)});
    for (int frame = 0; frame < 3; ++frame)
        fresh.RunFrame(stage, drawing);
    EXPECT_EQ(stage.Clock.Now(), FrameClock::Duration());

    reached.set_value();
    while (drawing.LastFrame().MissingPictures > 0)
        fresh.RunFrame(stage, drawing);
    EXPECT_EQ(stage.Clock.Now(), FrameClock::Duration());
    fresh.RunFrame(stage, drawing);
    EXPECT_GT(stage.Clock.Now(), FrameClock::Duration());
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

} // namespace Engine
