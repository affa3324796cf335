#pragma once

#include "core/audio/AudioBank.h"
#include "engine/base/Task.h"

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Vorsk::Audio
{

// Loads each bank once, by its name.
class AudioBankLoader
{
public:
    using LoadAsset = std::function<Engine::Task<AudioBank>(std::string address)>;

    AudioBankLoader(std::vector<AudioBankAsset> banks, LoadAsset load);

    // True from the moment in which somebody asks for the bank, also when there is no such bank. After a
    // failure it may be asked for again.
    bool IsBankLoaded(const std::string& id) const { return _requested.contains(id); }
    // Nothing when somebody has asked for it before, or when there is no such bank.
    Engine::Task<std::optional<AudioBank>> LoadBankAsync(std::string id);

private:
    std::vector<AudioBankAsset> _audioBanks;
    LoadAsset _load;
    std::set<std::string> _requested;
};

} // namespace Vorsk::Audio
