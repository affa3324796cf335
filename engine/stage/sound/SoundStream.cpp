#include "engine/stage/sound/SoundStream.h"

#include <AL/al.h>

#include <algorithm>
#include <utility>

namespace Engine
{

namespace
{

// Together they last for half a second, in case that the disk is slow.
constexpr std::size_t pieceSamples = 8192;

} // namespace

SoundStream::SoundStream(std::uint32_t source, std::span<const std::uint32_t> buffers,
                         std::shared_ptr<const SoundClip> clip, std::size_t firstSample, bool loops)
    : _source(source)
    , _free(buffers.begin(), buffers.end())
    , _clip(std::move(clip))
    , _next(firstSample)
    , _loops(loops)
{
}

bool SoundStream::Feed()
{
    ALint played = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played)
        alSourceUnqueueBuffers(_source, 1, &_free.emplace_back());
    bool isFed = false;
    while (!_free.empty() && FeedPiece(_free.back()))
    {
        _free.pop_back();
        isFed = true;
    }
    ALint state = AL_PLAYING;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    if (isFed && state != AL_PLAYING)
        alSourcePlay(_source);
    return _loops || _next < _clip->Length();
}

// False when there are no more.
bool SoundStream::FeedPiece(std::uint32_t buffer)
{
    const std::size_t length = _clip->Length();
    if (_loops && _next >= length)
        _next = 0;
    _piece.resize(std::min(length - std::min(_next, length), pieceSamples));
    if (_piece.empty())
        return false;
    if (_clip->Packed)
        _clip->Packed->Read(_next, _piece);
    else
        std::ranges::copy(_clip->Samples.subspan(_next, _piece.size()), _piece.begin());
    _next += _piece.size();
    alBufferData(buffer, AL_FORMAT_MONO16, _piece.data(),
                 static_cast<ALsizei>(std::span(_piece).size_bytes()), _clip->SamplesPerSecond);
    alSourceQueueBuffers(_source, 1, &buffer);
    return true;
}

} // namespace Engine
