#include "engine/stage/VideoMemory.h"

#include "engine/stage/Halving.h"
#include "engine/stage/Opacity.h"
#include "engine/stage/Texture.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Engine
{

namespace
{

void MakePixel(VideoTexture& texture, Pixel pixel)
{
    texture.Allocate(1, 1, GL_NEAREST);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
}

} // namespace

Renderer::VideoMemory::VideoMemory(const VideoContext& context)
    : White(context)
    , _context(context)
    , _nothing(context)
{
    MakePixel(White, {255, 255, 255, 255});
    MakePixel(_nothing, {});
}

VideoTexture& Renderer::VideoMemory::Find(const Texture& texture)
{
    if (texture._file)
        return FindFromFile(texture);
    std::shared_ptr<VideoTexture>& video = texture._onScreen;
    if (!video || !video->IsIn(_context))
    {
        video = std::make_shared<VideoTexture>(_context);
        video->Allocate(texture._width, texture._height,
                        texture._filter == Filter::Nearest ? GL_NEAREST : GL_LINEAR,
                        texture._filter == Filter::Smooth ? HalvingsOf(texture._width, texture._height) : 0,
                        texture._filter == Filter::Edges ? GL_RED : GL_RGBA);
        texture._firstChangedRow = 0;
        texture._endOfChangedRows = texture._height;
    }
    if (texture._endOfChangedRows > texture._firstChangedRow)
        SendChanges(texture, *video);
    return *video;
}

void Renderer::VideoMemory::SendChanges(const Texture& texture, const VideoTexture& video)
{
    NoteChange(texture);
    const int first = std::exchange(texture._firstChangedRow, 0);
    const int rows = std::exchange(texture._endOfChangedRows, 0) - first;
    const auto width = std::size_t(texture._width);
    glBindTexture(GL_TEXTURE_2D, video.Name());
    if (texture._filter == Filter::Edges)
    {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, texture._width, rows, GL_RED, GL_UNSIGNED_BYTE,
                        &texture._edges[std::size_t(first) * width]);
        return;
    }
    const auto changed =
        std::span(texture._pixels).subspan(std::size_t(first) * width, std::size_t(rows) * width);
    std::vector<Pixel> multiplied(changed.begin(), changed.end());
    MultiplyByOpacity(multiplied);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, texture._width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    multiplied.data());
    if (texture._filter == Filter::Smooth)
        VideoTexture::MakeSmallCopies();
}

VideoTexture& Renderer::VideoMemory::FindFromFile(const Texture& texture)
{
    std::shared_ptr<VideoTexture>& video = texture._onScreen;
    Texture::File& file = *texture._file;
    const bool isThere = video && video->IsIn(_context);
    const int halvings = std::min(Halvings, HalvingsOf(texture._width, texture._height));
    if (isThere && file.Halvings <= halvings)
        return *video;

    std::shared_ptr<PictureLoad>& load = file.Load;
    if (!load || !load->Video()->IsIn(_context))
        load = std::make_shared<PictureLoad>(_context, file.Read, texture._width, texture._height, halvings,
                                             _readingThreads);
    int unlimited = std::numeric_limits<int>::max();
    if (WaitsForFiles)
        load->WaitForFiles();
    if (load->Send(WaitsForFiles ? unlimited : BytesToSend))
    {
        if (!isThere || !load->IsDamaged())
        {
            video = load->Video();
            NoteChange(texture);
        }
        file.Halvings = load->Halvings();
        load = nullptr;
        return *video;
    }
    if (isThere) // smaller, for a window that has grown since
        return *video;
    ++MissingPictures;
    return _nothing;
}

} // namespace Engine
