#pragma once

#include "engine/base/Task.h"

namespace Vorsk::Audio
{
class AudioBankLoader;
class IAudioService;
} // namespace Vorsk::Audio

namespace Vorsk::World
{

// Music and birds, as long as the player is at home.
class HomeMusic
{
public:
    HomeMusic(Audio::AudioBankLoader& banks, Audio::IAudioService& audio)
        : _banks(banks)
        , _audio(audio)
    {
    }
    ~HomeMusic();
    HomeMusic(const HomeMusic&) = delete;
    HomeMusic& operator=(const HomeMusic&) = delete;

    Engine::Task<> PlayAsync();

private:
    Audio::AudioBankLoader& _banks;
    Audio::IAudioService& _audio;
};

} // namespace Vorsk::World
