#include "world/HomeMusic.h"

#include "core/audio/AudioService.h"
#include "scenes/AudioBanks.h"

namespace Vorsk::World
{

HomeMusic::~HomeMusic()
{
    _audio.StopEvent(Audio::AudioEvents::WorldMusic);
    _audio.StopEvent(Audio::AudioEvents::AmbienceBirds);
}

Engine::Task<> HomeMusic::PlayAsync()
{
    co_await Game::AddBankAsync(_banks, _audio, "World");
    _audio.PlayEvent(Audio::AudioEvents::WorldMusic);
    _audio.PlayEvent(Audio::AudioEvents::AmbienceBirds);
}

} // namespace Vorsk::World
