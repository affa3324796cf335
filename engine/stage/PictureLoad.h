#pragma once

#include "engine/stage/Texture.h"
#include "engine/stage/VideoTexture.h"

#include <future>
#include <memory>
#include <vector>

namespace Engine
{

// Also those that read what nobody needs any more: they are waited for at the end, not in a frame.
using ReadingThreads = std::vector<std::future<void>>;

// A picture on its way from its files to the screen.
class PictureLoad
{
public:
    // Of a picture with so many pixels, whose largest copy that is needed is halved so many times.
    PictureLoad(const VideoContext& context, const Texture::Reader& read, int width, int height, int halvings,
                ReadingThreads& threads);

    int Halvings() const { return _halvings; }
    bool IsDamaged() const { return _isDamaged; }
    const std::shared_ptr<VideoTexture>& Video() const { return _video; }

    void WaitForFiles() const;
    // Takes what it sends off the bytes. False when some of the picture has still to come.
    bool Send(int& bytes);

private:
    // Each half as wide and high as the one before.
    using Copies = std::vector<std::shared_ptr<const Texture>>;

    static Copies Read(const Texture::Reader& read, int width, int height, int halvings);

    int _halvings;
    bool _isDamaged = false;
    std::shared_ptr<VideoTexture> _video;
    std::future<Copies> _reading;
    Copies _copies; // those that are sent are empty
    std::size_t _copiesSent = 0;
    int _rowsSent = 0; // of the next one
};

} // namespace Engine
