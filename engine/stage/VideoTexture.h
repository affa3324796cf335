#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <memory>

namespace Engine
{

struct VideoUse
{
    std::int64_t Bytes = 0; // of all textures
};

// Lives as long as the renderer's part of the graphics context.
using VideoContext = std::shared_ptr<VideoUse>;

// A texture in video memory, and what draws into it.
class VideoTexture
{
public:
    explicit VideoTexture(const VideoContext& context);
    ~VideoTexture();
    VideoTexture(const VideoTexture&) = delete;
    VideoTexture& operator=(const VideoTexture&) = delete;

    GLuint Name() const { return _name; }
    bool IsIn(const VideoContext& context) const { return _context.lock() == context; }

    // Binds it, as yet without a picture, and with room for copies that are halved once or more. The format
    // is GL_RGBA, or GL_RED for a byte in each pixel.
    void Allocate(int width, int height, GLint filter, int halvings = 0, GLenum format = GL_RGBA);
    // Of the one that is bound.
    static void MakeSmallCopies();
    // They are there.
    static void UseSmallCopies();
    // Answers the framebuffer.
    GLuint ToDrawInto();
    std::uint64_t Look = 0; // of what was last drawn into it

private:
    std::weak_ptr<VideoUse> _context; // which it may outlive
    std::int64_t _bytes = 0;
    GLuint _name = 0;
    GLuint _framebuffer = 0; // made when a camera or mask first draws into it
};

} // namespace Engine
