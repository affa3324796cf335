#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <span>

namespace Engine
{

// The loudspeakers of the device. On a thread of their own they ask for what they play next. They are looked
// for in the background, again when there are none or they are pulled out: a sound server that hangs may take
// a minute to answer.
class Loudspeakers
{
public:
    static constexpr int SamplesPerSecond = 44100;
    using Renderer = std::function<void(std::span<float>)>;

    explicit Loudspeakers(Renderer render);
    ~Loudspeakers();
    Loudspeakers(const Loudspeakers&) = delete;
    Loudspeakers& operator=(const Loudspeakers&) = delete;

    // Once a frame. True when some have been found, which wait for Start.
    bool HaveCome(float seconds);
    void Start();

private:
    void Search();
    std::uint32_t Open();

    Renderer _render;
    bool _hasWarned = false;
    std::uint32_t _device = 0;
    float _secondsUntilSearch = 0;
    std::future<std::uint32_t> _search;
};

} // namespace Engine
