#include "engine/stage/VideoTexture.h"

namespace Engine
{

VideoTexture::VideoTexture(const VideoContext& context)
    : _context(context)
{
    glGenTextures(1, &_name);
}

VideoTexture::~VideoTexture()
{
    const VideoContext context = _context.lock();
    if (!context)
        return;
    context->Bytes -= _bytes;
    glDeleteTextures(1, &_name);
    glDeleteFramebuffers(1, &_framebuffer);
}

void VideoTexture::Allocate(int width, int height, GLint filter, int halvings, GLenum format)
{
    for (int halved = 0; halved <= halvings; ++halved)
        _bytes += std::int64_t(width >> halved) * (height >> halved) * (format == GL_RED ? 1 : 4);
    if (const VideoContext context = _context.lock())
        context->Bytes += _bytes;
    glBindTexture(GL_TEXTURE_2D, _name);
    glTexStorage2D(GL_TEXTURE_2D, 1 + halvings, format == GL_RED ? GL_R8 : GL_RGBA8, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void VideoTexture::MakeSmallCopies()
{
    UseSmallCopies();
    glGenerateMipmap(GL_TEXTURE_2D);
}

void VideoTexture::UseSmallCopies()
{
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
}

GLuint VideoTexture::ToDrawInto()
{
    if (_framebuffer == 0)
    {
        glBindTexture(GL_TEXTURE_2D, _name);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR); // has no small copies
        glGenFramebuffers(1, &_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _name, 0);
    }
    return _framebuffer;
}

} // namespace Engine
