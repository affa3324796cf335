#pragma once

#include "engine/stage/RenderQueue.h"

#include <memory>

namespace Engine
{

class Stage;
class Texture;

// Draws a stage with OpenGL ES into the present context: what each camera sees, then the canvases.
class Renderer
{
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // If the frame before may stay on the screen, one that still has holes takes no time.
    void Draw(Stage& stage, bool mayStay = false);
    // Draws the stage as it is now, in the size of the screen.
    std::shared_ptr<Texture> Screenshot(Stage& stage);

    // In the present context, after the old one is lost.
    void StartAfresh();

    struct Statistics
    {
        int DrawCalls = 0;
        int Vertices = 0;
        int MissingPictures = 0; // are still on their way from their files
        int Holes = 0;           // where the player sees that one is missing
    };
    const Statistics& LastFrame() const { return _statistics; }

private:
    struct Device;
    class VideoMemory;

    void DrawTo(unsigned framebuffer, Stage& stage);

    std::unique_ptr<Device> _device;
    RenderQueue _queue;
    Statistics _statistics;
};

} // namespace Engine
