#pragma once

#include "engine/stage/PictureLoad.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/ShownTexture.h"
#include "engine/stage/VideoTexture.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Engine
{

// Brings textures to the screen when they are first drawn, and after a change. Pictures that come from files
// are sent in parts, so that they hold up no frame, and only in the size in which they are seen.
class Renderer::VideoMemory
{
public:
    explicit VideoMemory(const VideoContext& context);

    // It comes from files, and nothing that is drawn in this frame needs the whole of it yet.
    bool MayBeSmall(const Texture& texture) const
    {
        const Texture::Shown& shown = *texture._shown;
        return shown.Read && (shown.LastNeeded != _frame || shown.Needed > 0);
    }
    // A picture from files may be halved so many times for a place where it is drawn in this frame.
    void Need(const Texture& texture, int halvings);
    // Keeps no more than a small copy of what isn't drawn any more, and less of what is drawn smaller.
    void DropUnused();

    // Shows nothing as long as its picture is on its way.
    VideoTexture& Find(const Texture& texture);
    bool Has(const Texture& texture) const
    {
        return texture._shown->Video && texture._shown->Video->IsIn(_context);
    }
    // Its picture is another now.
    void NoteChange(const Texture& texture) { texture._shown->Look = ++_latestLook; }
    // What an earlier context showed doesn't count.
    std::uint64_t LookOf(const Texture* texture) const
    {
        return texture && Has(*texture) ? texture->_shown->Look : 0;
    }

    VideoTexture White;  // for what has no texture
    int BytesToSend = 0; // of pictures from files
    bool WaitsForFiles = false;
    int MissingPictures = 0; // that have been asked for

private:
    struct FromFile
    {
        std::weak_ptr<Texture::Shown> Shown;
        int Width;
        int Height;
    };

    VideoTexture& FindFromFile(const Texture& texture);
    // True once a copy that is halved so many times is there.
    bool Load(Texture::Shown& shown, int width, int height, int halvings);
    void SendChanges(const Texture& texture, const VideoTexture& video);

    VideoContext _context;
    VideoTexture _nothing;
    GLint _longestSide = 0; // of a texture; some phones take no more than 2048 pixels
    std::uint64_t _latestLook = 0;
    std::uint64_t _frame = 1;
    std::vector<FromFile> _fromFiles; // all that are there
    ReadingThreads _readingThreads;
};

} // namespace Engine
