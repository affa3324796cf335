#pragma once

#include "engine/stage/RenderQueue.h"

#include <memory>

namespace Engine
{

class Stage;
class Texture;

// Draws a stage with OpenGL ES into the present context.
class Renderer
{
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void Draw(Stage& stage);
    // What was drawn last.
    std::shared_ptr<Texture> Screenshot() const;

    struct Statistics
    {
        int DrawCalls = 0;
        int Vertices = 0;
    };
    const Statistics& LastFrame() const { return _statistics; }

private:
    struct Device;

    std::unique_ptr<Device> _device;
    RenderQueue _queue;
    Statistics _statistics;
};

} // namespace Engine
