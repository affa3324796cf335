#include "world/WorldEntryPoint.h"

#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "scenes/AudioBanks.h"
#include "scenes/loading/LoadingScreen.h"

namespace Vorsk::Shared
{

WorldEntryPoint::~WorldEntryPoint()
{
    _audio.StopEvent(Audio::AudioEvents::WorldMusic);
    _audio.StopEvent(Audio::AudioEvents::AmbienceBirds);
}

Engine::Task<> WorldEntryPoint::StartAsync()
{
    co_await Game::AddBankAsync(_bankLoader, _audio, "World");
    _audio.PlayEvent(Audio::AudioEvents::WorldMusic);
    _audio.PlayEvent(Audio::AudioEvents::AmbienceBirds);
    co_await _loadingScreen.FadeOutAsync(0);
}

} // namespace Vorsk::Shared
