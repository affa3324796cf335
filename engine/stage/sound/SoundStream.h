#pragma once

#include "engine/base/Sound.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace Engine
{

// A long sound on its way to a source of OpenAL. It is unpacked piece by piece just before it is heard, by
// the thread that feeds the loudspeakers: no frame has the time.
class SoundStream
{
public:
    // The buffers are its own while it lives.
    SoundStream(std::uint32_t source, std::span<const std::uint32_t> buffers,
                std::shared_ptr<const SoundClip> clip, std::size_t firstSample, bool loops);

    // Before the device mixes its next samples, of which there may be so many at a time. False once all has
    // been handed over.
    static constexpr std::size_t MostSamples = 1024;
    bool Feed();

private:
    bool FeedPiece(std::uint32_t buffer);

    std::uint32_t _source;
    std::vector<std::uint32_t> _free; // buffers that wait for a piece
    std::shared_ptr<const SoundClip> _clip;
    std::size_t _next; // sample
    bool _loops;
    std::vector<std::int16_t> _piece;
};

} // namespace Engine
