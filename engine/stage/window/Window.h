#pragma once

#include "engine/base/Vector.h"

#include <memory>
#include <string>

namespace Engine
{

class IDevice;
class Renderer;
class Stage;

struct WindowSettings
{
    std::string Title{};
    // On the desktop: the proportions of a phone. A phone gives its own.
    Vec2f Size{540, 960};
    bool FitsDesktop = false; // opens smaller where the desktop has no room for it
    // Says what a notch and system bars cover; without one, nothing does.
    const IDevice* Device = nullptr;
    // At most, whatever the screen can do; 0 is no limit.
    int FramesPerSecond = 60;
    bool WaitsForScreen = true; // vertical synchronisation
};

// The window, its fingers, keys and focus. On the desktop the mouse is finger 0. With
// SDL_VIDEODRIVER=offscreen it works without a screen.
class Window
{
public:
    explicit Window(const WindowSettings& settings);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Steps and draws the stage until the player or Quit ends it.
    void Run(Stage& stage, Renderer& renderer);
    // One frame; false when the window has been closed. While another program has the player's attention,
    // the game stands still: this waits a moment, steps nothing and draws only what has been uncovered.
    bool RunFrame(Stage& stage, Renderer& renderer);
    void Quit();

private:
    struct Platform;

    std::unique_ptr<Platform> _platform;
};

} // namespace Engine
