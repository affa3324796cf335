#pragma once

#include "engine/base/Sound.h"
#include "engine/base/TaskScope.h"

#include <memory>
#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Audio
{

struct AudioDefinition;

// Plays one sound at a time, and fades it in and out in game time.
class AudioPlayer
{
public:
    AudioPlayer(std::unique_ptr<Engine::ISoundSource> source, Engine::FrameClock& clock);

    void Play(const AudioDefinition& definition);
    // At once, or with the fade that the sound asks for.
    void Stop();

    bool IsPlaying() const { return _source->IsPlaying(); }

private:
    Engine::Task<> FadeAsync(float volume, float duration);
    Engine::Task<> FadeOutAsync(float duration);

    std::unique_ptr<Engine::ISoundSource> _source;
    Engine::FrameClock& _clock;
    float _fadeOutDuration = 0;
    bool _isStopping = false;
    Engine::TaskScope _fade; // one at a time
};

// The players that are free. It makes more of them when none is left.
class AudioPlayerPool
{
public:
    AudioPlayerPool(int initialCapacity, Engine::ISoundDevice& device, Engine::FrameClock& clock);

    std::unique_ptr<AudioPlayer> Get();
    void Return(std::unique_ptr<AudioPlayer> player) { _players.push_back(std::move(player)); }

private:
    std::unique_ptr<AudioPlayer> Make() const;

    Engine::ISoundDevice& _device;
    Engine::FrameClock& _clock;
    std::vector<std::unique_ptr<AudioPlayer>> _players;
};

} // namespace Vorsk::Audio
