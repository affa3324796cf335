#include "scenes/AudioBanks.h"

#include "core/Debug.h"
#include "core/audio/AudioService.h"
#include "engine/stage/DataReader.h"

#include <optional>

namespace Vorsk::Game
{

namespace
{

Audio::AudioBank ReadBank(const std::filesystem::path& content, const std::string& address,
                          Engine::Assets& assets)
{
    const std::string name = "audio/" + address + ".json";
    const Engine::DataValue file = Engine::ReadDataFile(content / name);
    const Engine::DataReader reader(name, assets);
    Audio::AudioBank bank;
    reader.ReadFields(file, bank);
    reader.ComplainAboutUnread(file);
    if (const std::string mistakes = reader.Mistakes(); !mistakes.empty())
        Debug::LogError(mistakes);
    return bank;
}

} // namespace

Audio::AudioServiceConfig ReadAudioConfig(const std::filesystem::path& content, Engine::Assets& assets)
{
    return Engine::ReadRecordFile<Audio::AudioServiceConfig>(content, "audio/banks.json", assets);
}

Audio::AudioBankLoader MakeAudioBankLoader(const Audio::AudioServiceConfig& config,
                                           const std::filesystem::path& content, Engine::Assets& assets)
{
    return {config.Banks, [content, &assets](std::string address) -> Engine::Task<Audio::AudioBank> {
                co_return ReadBank(content, address, assets);
            }};
}

Engine::Task<> AddBankAsync(Audio::AudioBankLoader& loader, Audio::IAudioService& audio, std::string name)
{
    try
    {
        if (std::optional<Audio::AudioBank> bank = co_await loader.LoadBankAsync(name))
            audio.AddBank(std::move(*bank));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
}

Engine::Task<> AddLevelBanksAsync(Audio::AudioBankLoader& loader, Audio::IAudioService& audio)
{
    for (const char* bank : {"Game", "Common"})
        co_await AddBankAsync(loader, audio, bank);
}

} // namespace Vorsk::Game
