#include "core/audio/AudioPlayer.h"

#include "core/audio/AudioBank.h"
#include "engine/base/FrameClock.h"

#include <cmath>
#include <utility>

namespace Vorsk::Audio
{

AudioPlayer::AudioPlayer(std::unique_ptr<Engine::ISoundSource> source, Engine::FrameClock& clock)
    : _source(std::move(source))
    , _clock(clock)
{
}

void AudioPlayer::Play(const AudioDefinition& definition)
{
    _fade.End();
    _isStopping = false;
    _fadeOutDuration = definition.FadeOutDuration;
    const bool fadesIn = definition.FadeInDuration > 0;
    if (!IsPlaying()) // or else the same loop goes on
        _source->Play(definition.Clip, {.Loops = definition.Loop,
                                        .Volume = fadesIn ? 0 : definition.Volume,
                                        .Pitch = definition.Pitch,
                                        .Group = definition.MixerGroup,
                                        .Begin = definition.Begin});
    _fade.Start(FadeAsync(definition.Volume, definition.FadeInDuration));
}

void AudioPlayer::Stop()
{
    if (!IsPlaying() || std::exchange(_isStopping, true))
        return;
    _fade.End();
    _fade.Start(FadeOutAsync(_fadeOutDuration));
}

Engine::Task<> AudioPlayer::FadeAsync(float volume, float duration)
{
    const float start = _source->Volume();
    for (float time = 0; time < duration; time += _clock.DeltaSeconds())
    {
        _source->SetVolume(std::lerp(start, volume, time / duration));
        co_await _clock.NextFrame();
    }
    _source->SetVolume(volume);
}

Engine::Task<> AudioPlayer::FadeOutAsync(float duration)
{
    co_await FadeAsync(0, duration);
    _source->Stop();
}

AudioPlayerPool::AudioPlayerPool(int initialCapacity, Engine::ISoundDevice& device, Engine::FrameClock& clock)
    : _device(device)
    , _clock(clock)
{
    for (int index = 0; index < initialCapacity; ++index)
        _players.push_back(Make());
}

std::unique_ptr<AudioPlayer> AudioPlayerPool::Get()
{
    if (_players.empty())
        return Make();
    auto player = std::move(_players.back());
    _players.pop_back();
    return player;
}

std::unique_ptr<AudioPlayer> AudioPlayerPool::Make() const
{
    return std::make_unique<AudioPlayer>(_device.MakeSource(), _clock);
}

} // namespace Vorsk::Audio
