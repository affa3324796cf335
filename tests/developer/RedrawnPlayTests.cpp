#include "LongRun.h"
#include "developer/PlayerByTouch.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Texture.h"
#include "engine/stage/window/Window.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

namespace Vorsk::Developer
{

// Draws each frame over the one before, as a phone does, and now and then everything anew beside it.
//     SWITCHER_LONG_TESTS=1 build/release/developer_tests --gtest_filter='RedrawnPlay.*'
TEST(RedrawnPlay, ShowsWhatAWholeDrawingWould)
{
    constexpr Engine::Vec2f phone{270, 480};
    constexpr int between = 37; // frames
    const int last = IsLongRun ? 10 * 60 * 60 : 15 * 60;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Engine::Window window{{.Size = phone, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer renderer;
    PlayerByTouch player(5, {.RandomMoves = 20, .RandomButtons = 20});
    Engine::Stage& stage = player.Game.Root->Stage();
    stage.Screen.Size = stage.Screen.SafeMax = phone;

    int frame = 0;
    int partly = 0;
    std::vector<Engine::Pixel> shown(std::size_t(phone.x * phone.y));
    const auto compare = [&]
    {
        const auto whole = renderer.Screenshot(stage); // waits for all pictures
        renderer.Draw(stage, false, 1);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(0, 0, int(phone.x), int(phone.y), GL_RGBA, GL_UNSIGNED_BYTE, shown.data());
        int different = 0;
        for (std::size_t index = 0; index < shown.size(); ++index)
        {
            const Engine::Pixel one = shown[index];
            const Engine::Pixel other = whole->Pixels()[index];
            different +=
                std::abs(one.r - other.r) + std::abs(one.g - other.g) + std::abs(one.b - other.b) > 24;
        }
        EXPECT_LE(different, int(shown.size()) / 1000) << "frame " << frame << '\n' << player.Tell();
    };
    const Engine::Connection stepped = player.Game.Stepped.Connect(
        [&]
        {
            renderer.Draw(stage, false, 1);
            partly += renderer.LastFrame().IsPart;
            if (++frame % between == 0)
                compare();
        });
    player.PlayUntil([&] { return frame >= last || HasFailure(); });
    EXPECT_GE(frame, last);
    EXPECT_GT(partly, frame / 2);
}

} // namespace Vorsk::Developer
