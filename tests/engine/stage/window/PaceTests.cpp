#include "engine/stage/ScreenTest.h"

#include <chrono>

namespace Engine
{

// On a screen of 120 hertz one frame too many is seen half as long as the others: things that move stutter.
TEST_F(ScreenTest, AFasterScreenGetsNoMoreFramesThanTheGameWants)
{
    Window fast({.FramesPerSecond = 60, .WaitsForScreen = false});
    Renderer drawing;
    while (stage.RealClock.Now() == FrameClock::Duration())
        fast.RunFrame(stage, drawing);
    const FrameClock::Duration start = stage.RealClock.Now();
    for (int frame = 0; frame < 20; ++frame)
        fast.RunFrame(stage, drawing);
    EXPECT_GT(stage.RealClock.Now() - start, std::chrono::milliseconds(324));
}

} // namespace Engine
