#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Audio
{
class AudioBankLoader;
class IAudioService;
} // namespace Vorsk::Audio

namespace Vorsk::Shared
{
class LoadingScreen;
}

namespace Vorsk::World
{

// What happens when the player comes home, in its order.
class WorldEntryPoint final : public Engine::IAsyncStartable
{
public:
    WorldEntryPoint(Shared::LoadingScreen& loadingScreen, Audio::AudioBankLoader& bankLoader,
                    Audio::IAudioService& audio)
        : _loadingScreen(loadingScreen)
        , _bankLoader(bankLoader)
        , _audio(audio)
    {
    }
    ~WorldEntryPoint() override;

    Engine::Task<> StartAsync() override;

private:
    Shared::LoadingScreen& _loadingScreen;
    Audio::AudioBankLoader& _bankLoader;
    Audio::IAudioService& _audio;
};

} // namespace Vorsk::World
