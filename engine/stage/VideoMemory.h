#pragma once

#include "engine/stage/PictureLoad.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Texture.h"
#include "engine/stage/VideoTexture.h"

namespace Engine
{

// Brings textures to the screen when they are first drawn, and after a change. Pictures that come from files
// are sent in parts, so that they hold up no frame.
class Renderer::VideoMemory
{
public:
    explicit VideoMemory(const VideoContext& context);

    // Shows nothing as long as its picture is on its way.
    VideoTexture& Find(const Texture& texture);
    bool Has(const Texture& texture) const { return texture._onScreen && texture._onScreen->IsIn(_context); }
    // Its picture is another now.
    void NoteChange(const Texture& texture) { texture._look = ++_latestLook; }
    static std::uint64_t LookOf(const Texture* texture) { return texture ? texture->_look : 0; }

    VideoTexture White;  // for what has no texture
    int BytesToSend = 0; // of pictures from files
    bool WaitsForFiles = false;
    // Pictures are drawn for the reference screen. One half as wide has use for no more than their half.
    int Halvings = 0;
    int MissingPictures = 0; // that have been asked for

private:
    VideoTexture& FindFromFile(const Texture& texture);
    void SendChanges(const Texture& texture, const VideoTexture& video);

    VideoContext _context;
    VideoTexture _nothing;
    std::uint64_t _latestLook = 0;
    ReadingThreads _readingThreads;
};

} // namespace Engine
