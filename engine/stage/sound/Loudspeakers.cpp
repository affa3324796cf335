#include "engine/stage/sound/Loudspeakers.h"

#include "engine/base/Log.h"

#include <SDL.h>

#include <chrono>
#include <thread>
#include <utility>

namespace Engine
{

namespace
{

// Where nobody has to wait for it.
template <class Work>
auto DoAside(Work work)
{
    std::packaged_task task(std::move(work));
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

} // namespace

Loudspeakers::Loudspeakers(Renderer render)
    : _render(std::move(render))
{
    Search();
}

Loudspeakers::~Loudspeakers()
{
    // Whoever closes the game doesn't wait for a sound server that hangs. What is found then never starts,
    // and what is paused asks for nothing more.
    constexpr std::chrono::seconds patience(1);
    if (_search.valid())
    {
        if (_search.wait_for(patience) != std::future_status::ready)
            return;
        _device = _search.get();
    }
    SDL_PauseAudioDevice(_device, 1);
    const auto close = [device = _device]
    {
        SDL_CloseAudioDevice(device);
        SDL_AudioQuit();
    };
    DoAside(close).wait_for(patience);
}

bool Loudspeakers::HaveCome(float seconds)
{
    if (_search.valid())
    {
        if (_search.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return false;
        _device = _search.get();
        if (_device == 0 && !std::exchange(_hasWarned, true))
            Log(LogLevel::Warning, "There is no loudspeaker: the game stays silent until there is one");
        return _device != 0;
    }
    if (_device != 0 && SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED)
        return false;
    _secondsUntilSearch -= seconds;
    if (_secondsUntilSearch <= 0)
    {
        _secondsUntilSearch = 1;
        Search();
    }
    return false;
}

void Loudspeakers::Start()
{
    SDL_PauseAudioDevice(_device, 0);
}

std::uint32_t Loudspeakers::Open()
{
    SDL_AudioSpec format{};
    format.freq = SamplesPerSecond;
    format.format = AUDIO_F32SYS;
    format.channels = 1;
    format.samples = 1024;
    format.userdata = this;
    format.callback = [](void* speakers, Uint8* bytes, int size)
    {
        static_cast<Loudspeakers*>(speakers)->_render(
            {reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
    };
    return SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
}

// Only a new beginning finds a sound server that came late or has been started again.
void Loudspeakers::Search()
{
    _search = DoAside(
        [this]() -> std::uint32_t
        {
            if (SDL_AudioInit(nullptr) != 0)
                return 0;
            // Some drivers write a page to the error stream when they are asked for what they haven't got.
            const std::uint32_t device = SDL_GetNumAudioDevices(0) != 0 ? Open() : 0;
            if (device == 0)
                SDL_AudioQuit();
            return device;
        });
}

} // namespace Engine
