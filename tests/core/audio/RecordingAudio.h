#pragma once

#include "core/audio/AudioService.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vorsk::Audio
{

// Remembers what would be heard.
class RecordingAudio final : public IAudioService
{
public:
    const std::map<std::string, AudioBank>& Banks() const override { return Loaded; }
    void AddBank(AudioBank bank) override { Loaded.emplace(bank.Id, bank); }
    const AudioBank* GetBank(const std::string&) const override { return nullptr; }
    void PlayEvent(AudioEvents event, int) override { Played.push_back(event); }
    void StopEvent(AudioEvents, int) override {}
    void StopAll(std::string_view eventName) override { Stopped.emplace_back(eventName); }
    void MusicEnabled(bool) override {}
    void SfxEnabled(bool) override {}
    bool IsMusicEnabled() const override { return true; }
    bool IsSfxEnabled() const override { return true; }
    void DisableAudioService() override {}

    std::map<std::string, AudioBank> Loaded;
    std::vector<AudioEvents> Played;
    std::vector<std::string> Stopped;
};

} // namespace Vorsk::Audio
