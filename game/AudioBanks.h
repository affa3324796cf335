#pragma once

#include "core/audio/AudioBankLoader.h"

#include <filesystem>

namespace Engine
{
class Assets;
}
namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Game
{

// Finds the banks in content/audio/. One that has mistakes is used as far as it goes.
Audio::AudioBankLoader MakeAudioBankLoader(const std::filesystem::path& content, Engine::Assets& assets);

// Makes the sounds of a bank heard, unless somebody has done so before. A failure is logged: the game goes on
// without them.
Engine::Task<> AddBankAsync(Audio::AudioBankLoader& loader, Audio::IAudioService& audio, std::string name);

} // namespace Vorsk::Game
