/*
 * Keeps textures in video memory and brings them up to date when they are drawn. Find sends the
 * changed rows of those written in main memory; those with a reader are loaded in a halved copy,
 * and until one is there a transparent pixel takes their place. Need tells how sharp a copy has to
 * be, so it belongs before Find in a frame. DropUnused counts the frames and exchanges copies that
 * are larger than needed for smaller ones.
 */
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
    // Writes to the bound texture and so relies on Allocate leaving this one bound.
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
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &_longestSide);
}

VideoTexture& Renderer::VideoMemory::Find(const Texture& texture)
{
    if (texture._shown->Read)
        return FindFromFile(texture);
    std::shared_ptr<VideoTexture>& video = texture._shown->Video;
    // A video texture belongs to its context, so in another one it is made anew.
    if (!video || !video->IsIn(_context))
    {
        video = std::make_shared<VideoTexture>(_context);
        video->Allocate(texture._width, texture._height,
                        texture._filter == Filter::Nearest ? GL_NEAREST : GL_LINEAR,
                        texture._filter == Filter::Smooth ? HalvingsOf(texture._width, texture._height) : 0,
                        texture._filter == Filter::Edges ? GL_RED : GL_RGBA);
        // The new video texture has no content yet, so all rows are due, whatever was noted
        // before.
        texture._firstChangedRow = 0;
        texture._endOfChangedRows = texture._height;
        // Nothing was ever written here, as with a texture that a camera draws into. There are no
        // pixels to send, and new video memory has undefined content, so it is cleared instead.
        if (texture._filter == Filter::Smooth && texture._pixels.empty())
        {
            texture._endOfChangedRows = 0;
            glBindFramebuffer(GL_FRAMEBUFFER, video->ToDrawInto());
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
        }
    }
    if (texture._endOfChangedRows > texture._firstChangedRow)
        SendChanges(texture, *video);
    return *video;
}

void Renderer::VideoMemory::SendChanges(const Texture& texture, const VideoTexture& video)
{
    NoteChange(texture);
    // Both bounds go back to 0, which means no change, so the next Find sends nothing unless rows
    // are written again.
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
    // Multiplied in a copy, because the pixels in main memory keep their plain colours for later
    // changes and for ToPng.
    std::vector<Pixel> multiplied(changed.begin(), changed.end());
    MultiplyByOpacity(multiplied);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, texture._width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    multiplied.data());
    if (texture._filter == Filter::Smooth)
        VideoTexture::MakeSmallCopies();
}

void Renderer::VideoMemory::Need(const Texture& texture, int halvings)
{
    Texture::Shown& shown = *texture._shown;
    if (!shown.Read)
        return;
    const int most = HalvingsOf(texture._width, texture._height);
    halvings = std::clamp(halvings, 0, most);
    // Even the sharpest copy has to fit the graphics card: a side of 8192 with a limit of 4096
    // needs at least one halving.
    while (halvings < most && std::max(texture._width, texture._height) >> halvings > _longestSide)
        ++halvings;
    // Within a frame the sharpest wish wins, and the first wish of a new frame replaces the old
    // one. Wishes for 2 and then 0 halvings give 0; a 3 in the next frame gives 3.
    shown.Needed =
        std::exchange(shown.LastNeeded, _frame) == _frame ? std::min(shown.Needed, halvings) : halvings;
    if (shown.Needed <= shown.Halvings)
        shown.LastSharp = _frame;
}

VideoTexture& Renderer::VideoMemory::FindFromFile(const Texture& texture)
{
    Texture::Shown& shown = *texture._shown;
    const bool isThere = shown.Video && shown.Video->IsIn(_context);
    if (isThere && shown.Halvings <= shown.Needed)
        return *shown.Video;
    if (Load(shown, texture._width, texture._height, shown.Needed))
    {
        // Entered only with the first picture; a sharper one later takes its place under the same
        // entry.
        if (!isThere)
            _fromFiles.push_back({texture._shown, texture._width, texture._height});
        return *shown.Video;
    }
    if (isThere) // smaller, and now seen from nearer
        return *shown.Video;
    ++MissingPictures;
    return _nothing;
}

bool Renderer::VideoMemory::Load(Texture::Shown& shown, int width, int height, int halvings)
{
    std::shared_ptr<PictureLoad>& load = shown.Load;
    const bool isThere = shown.Video && shown.Video->IsIn(_context);
    // What grows from nothing needs ever larger copies. The first one that comes is shown meanwhile.
    const bool isUseful = load && (load->Halvings() == halvings || (!isThere && !WaitsForFiles));
    if (!isUseful || !load->Video()->IsIn(_context))
        load = std::make_shared<PictureLoad>(_context, shown.Read, width, height, halvings, _readingThreads);
    int unlimited = std::numeric_limits<int>::max();
    if (WaitsForFiles)
        load->WaitForFiles();
    // False means that the load is not complete and has to be called again in a later frame.
    // Without waiting, BytesToSend limits what is sent.
    if (!load->Send(WaitsForFiles ? unlimited : BytesToSend))
        return false;
    // A damaged load does not replace a picture that is already shown. Its halvings are noted all
    // the same, so the same copy is not requested again in each frame.
    if (!isThere || !load->IsDamaged())
    {
        shown.Video = load->Video();
        shown.Look = ++_latestLook;
    }
    shown.Halvings = load->Halvings();
    shown.LastSharp = _frame;
    load = nullptr;
    return true;
}

void Renderer::VideoMemory::DropUnused()
{
    constexpr std::uint64_t patience = 120; // frames
    // Removed first, so that lock below finds each remaining one alive.
    std::erase_if(_fromFiles, [](const FromFile& picture) { return picture.Shown.expired(); });
    for (const auto& [weak, width, height] : _fromFiles)
    {
        const std::shared_ptr<Texture::Shown> shown = weak.lock();
        // Added rather than subtracted, since _frame - patience would wrap around in the first 120
        // frames. Something needed last in frame 100 counts as drawn up to frame 219.
        const bool isDrawn = shown->LastNeeded + patience > _frame;
        const int needed = isDrawn ? shown->Needed : HalvingsOf(width, height);
        // A smaller copy is loaded only after the larger one has been unneeded for more than the
        // patience, so changing sizes do not cause loading to and fro. The call is repeated each
        // frame until the copy is there.
        if (shown->Halvings < needed && shown->LastSharp + patience < _frame)
            Load(*shown, width, height, needed);
        else if (!isDrawn && shown->Halvings == needed)
            shown->Load = nullptr; // it has gone before its sharp copy came
    }
    ++_frame;
}

} // namespace Engine
