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

// What happens when the player comes home, in its order.
class WorldEntryPoint final : public Engine::IAsyncStartable
{
public:
    WorldEntryPoint(LoadingScreen& loadingScreen, Audio::AudioBankLoader& bankLoader,
                    Audio::IAudioService& audio)
        : _loadingScreen(loadingScreen)
        , _bankLoader(bankLoader)
        , _audio(audio)
    {
    }
    ~WorldEntryPoint() override;

    Engine::Task<> StartAsync() override;

private:
    LoadingScreen& _loadingScreen;
    Audio::AudioBankLoader& _bankLoader;
    Audio::IAudioService& _audio;
};

} // namespace Vorsk::Shared
