#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <span>

namespace Engine
{

// The loudspeakers of the device. On a thread of their own they ask for what they play next. Where there are
// none, or they are pulled out, others are looked for in the background.
class Loudspeakers
{
public:
    static constexpr int SamplesPerSecond = 44100;
    using Renderer = std::function<void(std::span<float>)>;

    explicit Loudspeakers(Renderer render);
    ~Loudspeakers();
    Loudspeakers(const Loudspeakers&) = delete;
    Loudspeakers& operator=(const Loudspeakers&) = delete;

    // Once a frame. True when others have been found, which wait for Start.
    bool HaveCome(float seconds);
    void Start();

private:
    std::uint32_t Open();
    std::uint32_t Search();

    Renderer _render;
    bool _isPrepared = false;
    std::uint32_t _device = 0;
    float _secondsUntilSearch = 0;
    std::future<std::uint32_t> _search;
};

} // namespace Engine
