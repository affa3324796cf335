#include "engine/stage/window/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <stdexcept>

namespace Engine
{

TEST(NoScreen, OpensNoWindowThatNobodySees)
{
    setenv("DISPLAY", "none", 1);
    setenv("WAYLAND_DISPLAY", "none", 1);
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_THROW(Window{WindowSettings()}, std::runtime_error);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    EXPECT_NO_THROW(Window{WindowSettings()});
}

} // namespace Engine
