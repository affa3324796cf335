/*
 * Brings a picture into video memory without holding up a frame: a thread reads and checks the
 * copies that are needed, and Send uploads as many of their rows as its bytes allow. Send is to be
 * called until it returns true; the two counters keep the copy and the row where the next call
 * goes on.
 */
#include "engine/stage/PictureLoad.h"

#include "engine/base/Guard.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Halving.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Engine
{

namespace
{

template <class T>
bool IsReady(const std::future<T>& future)
{
    return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Cannot be overlooked.
std::shared_ptr<const Texture> MakeDamaged()
{
    auto picture = std::make_shared<Texture>(1, 1);
    picture->Change()[0] = {255, 0, 255, 255};
    return picture;
}

} // namespace

PictureLoad::PictureLoad(const VideoContext& context, const Texture::Reader& read, int width, int height,
                         int halvings, ReadingThreads& threads)
    : _halvings(halvings)
    , _video(std::make_shared<VideoTexture>(context))
{
    // The task has copies of all it needs, so this object may go while the thread still reads.
    std::packaged_task<Copies()> task([=] { return Read(read, width, height, halvings); });
    _reading = task.get_future();
    std::erase_if(threads, IsReady<void>);
    // What nobody waits for any more ends with its thread.
    threads.push_back(
        std::async(std::launch::async, [task = std::move(task)]() mutable { std::exchange(task, {})(); }));
}

PictureLoad::Copies PictureLoad::Read(const Texture::Reader& read, int width, int height, int halvings)
{
    Copies copies;
    // When more halvings are asked for than the size allows, the list stays empty, which Send
    // treats as damaged.
    for (int halved = halvings; halved <= HalvingsOf(width, height); ++halved)
    {
        copies.push_back(read(halved));
        if (copies.back()->Width() != width >> halved || copies.back()->Height() != height >> halved)
            throw ContentError("A picture has another size than its index says.");
    }
    return copies;
}

void PictureLoad::WaitForFiles() const
{
    if (_reading.valid())
        _reading.wait();
}

bool PictureLoad::Send(int& bytes)
{
    if (_reading.valid())
    {
        if (!IsReady(_reading))
            return false;
        // get leaves the future invalid even when it throws, so this happens once; after a failure
        // _copies is still empty.
        Guard([this] { _copies = _reading.get(); });
        _isDamaged = _copies.empty();
        if (_isDamaged)
            _copies = {MakeDamaged()};
    }
    for (; _copiesSent < _copies.size(); ++_copiesSent, _rowsSent = 0)
    {
        std::shared_ptr<const Texture>& copy = _copies[_copiesSent];
        const int width = copy->Width();
        const int rowSize = width * int(sizeof(Pixel));
        // Whole rows only: with rows of 2048 bytes, 5000 bytes send 2 and leave 904.
        const int rows = std::min(copy->Height() - _rowsSent, bytes / rowSize);
        if (rows == 0)
            return false;
        // Space for all copies is set aside once, before the first row.
        if (_copiesSent == 0 && _rowsSent == 0)
            _video->Allocate(width, copy->Height(), GL_LINEAR, int(_copies.size()) - 1);
        glBindTexture(GL_TEXTURE_2D, _video->Name());
        glTexSubImage2D(GL_TEXTURE_2D, GLint(_copiesSent), 0, _rowsSent, width, rows, GL_RGBA,
                        GL_UNSIGNED_BYTE, &copy->Pixels()[std::size_t(_rowsSent) * std::size_t(width)]);
        bytes -= rows * rowSize;
        _rowsSent += rows;
        if (_rowsSent < copy->Height())
            return false;
        copy = nullptr;
    }
    VideoTexture::UseSmallCopies();
    return true;
}

} // namespace Engine
