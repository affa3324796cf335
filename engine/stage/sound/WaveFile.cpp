#include "engine/stage/sound/WaveFile.h"

#include <array>
#include <bit>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace Engine
{

namespace
{

// One channel of 16 bits.
struct WavHeader
{
    std::array<char, 4> Riff{'R', 'I', 'F', 'F'};
    std::uint32_t SizeFromHere;
    std::array<char, 8> Format{'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t FormatSize = 16;
    std::uint16_t Encoding = 1;
    std::uint16_t Channels = 1;
    std::uint32_t SamplesPerSecond;
    std::uint32_t BytesPerSecond;
    std::uint16_t BytesPerSample = 2;
    std::uint16_t BitsPerSample = 16;
    std::array<char, 4> Data{'d', 'a', 't', 'a'};
    std::uint32_t Size;

    WavHeader(std::size_t samples, std::uint32_t samplesPerSecond)
        : SizeFromHere(static_cast<std::uint32_t>(samples * 2 + sizeof(WavHeader) - 8))
        , SamplesPerSecond(samplesPerSecond)
        , BytesPerSecond(samplesPerSecond * 2)
        , Size(static_cast<std::uint32_t>(samples * 2))
    {
    }

    bool operator==(const WavHeader&) const = default;
};
static_assert(sizeof(WavHeader) == 44 && std::endian::native == std::endian::little);

} // namespace

std::string ToWav(const SoundClip& clip)
{
    const WavHeader header(clip.Samples.size(), static_cast<std::uint32_t>(clip.SamplesPerSecond));
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    bytes.append(reinterpret_cast<const char*>(clip.Samples.data()), clip.Samples.size() * 2);
    return bytes;
}

SoundClip FromWav(std::string_view bytes, std::shared_ptr<const void> memory)
{
    WavHeader header(0, 0);
    if (bytes.size() < sizeof header)
        throw std::invalid_argument("the sound is cut off");
    std::memcpy(&header, bytes.data(), sizeof header);
    const std::size_t count = (bytes.size() - sizeof header) / 2;
    if (header.SamplesPerSecond == 0 || header.SamplesPerSecond > 192000 ||
        header != WavHeader(count, header.SamplesPerSecond))
        throw std::invalid_argument("this is no whole sound of one channel with 16 bits");

    SoundClip clip;
    clip.SamplesPerSecond = static_cast<int>(header.SamplesPerSecond);
    clip.Samples = {reinterpret_cast<const std::int16_t*>(bytes.data() + sizeof header), count};
    clip.Memory = std::move(memory);
    return clip;
}

} // namespace Engine
