#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"
#include "engine/stage/window/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <optional>

namespace Engine
{

// A stage that is really drawn, without a screen: 100 pixels a world unit, (0, 0) in the middle.
class ScreenTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        window.emplace(WindowSettings{.FramesPerSecond = 0, .WaitsForScreen = false});
        renderer.emplace();
    }

    static void TearDownTestSuite()
    {
        renderer.reset();
        window.reset();
    }

    ScreenTest()
    {
        stage.Screen.Size = stage.Screen.SafeMax = {400, 400};
        camera = &stage.Root().AddChild("Camera").Add<Camera>();
        camera->Size = 2;
    }

    std::shared_ptr<Texture> Draw()
    {
        stage.Step({});
        return renderer->Screenshot(stage);
    }

    // The colour on a picture of the screen, at a place in the world.
    static Pixel At(const Texture& picture, float x, float y)
    {
        const auto column = static_cast<std::size_t>(200 + x * 100);
        const auto row = static_cast<std::size_t>(200 + y * 100);
        return picture.Pixels()[row * 400 + column];
    }

    static inline std::optional<Window> window;
    static inline std::optional<Renderer> renderer;

    Assets assets;
    Stage stage;
    Camera* camera;
};

} // namespace Engine
