#include "core/audio/AudioBankLoader.h"

#include "core/Debug.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Audio
{

AudioBankLoader::AudioBankLoader(std::vector<AudioBankAsset> banks, LoadAsset load)
    : _audioBanks(std::move(banks))
    , _load(std::move(load))
{
}

Engine::Task<std::optional<AudioBank>> AudioBankLoader::LoadBankAsync(std::string id)
{
    if (!_requested.insert(id).second)
        co_return std::nullopt;
    const auto asset = std::ranges::find(_audioBanks, id, &AudioBankAsset::Name);
    if (asset == _audioBanks.end())
    {
        Debug::LogError("Bank " + id + " not found");
        co_return std::nullopt;
    }
    try
    {
        co_return co_await _load(asset->AudioBank);
    }
    catch (...)
    {
        _requested.erase(id);
        throw;
    }
}

} // namespace Vorsk::Audio
