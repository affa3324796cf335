#pragma once

#include "engine/stage/RenderQueue.h"

#include <cstdint>
#include <memory>
#include <vector>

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

    // If the frame before may stay on the screen, one that still has holes isn't drawn. Only what has changed
    // is: the age says how many frames ago the screen's buffer was drawn, or 0 when nobody knows.
    void Draw(Stage& stage, bool mayStay = false, int age = 0);
    // What the screen shows is lost.
    void Forget();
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
        bool IsPart = false;     // the rest of the screen was right already
        std::int64_t TextureBytes = 0;
    };
    const Statistics& LastFrame() const { return _statistics; }

private:
    struct Device;
    class PictureMarks;
    class VideoMemory;

    // A view that fills the screen may need no texture of its own.
    void Prepare(Stage& stage, bool goesStraight);
    void FindTextures(const Stage& stage);

    std::unique_ptr<Device> _device;
    RenderQueue _queue;
    std::vector<View> _views; // on the screen
    Statistics _statistics;
};

} // namespace Engine
