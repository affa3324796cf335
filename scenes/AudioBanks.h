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

// The banks are in content/audio/. One that has mistakes is used as far as it goes.
Audio::AudioServiceConfig ReadAudioConfig(const std::filesystem::path& content, Engine::Assets& assets);
Audio::AudioBankLoader MakeAudioBankLoader(const Audio::AudioServiceConfig& config,
                                           const std::filesystem::path& content, Engine::Assets& assets);

// Makes the sounds of a bank heard, unless somebody has done so before. A failure is logged: the game goes on
// without them.
Engine::Task<> AddBankAsync(Audio::AudioBankLoader& loader, Audio::IAudioService& audio, std::string name);
// All that a level plays.
Engine::Task<> AddLevelBanksAsync(Audio::AudioBankLoader& loader, Audio::IAudioService& audio);

} // namespace Vorsk::Game
