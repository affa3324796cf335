#pragma once

#include "engine/base/Sound.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

// Named levels of the groups: content/sounds/mixer.json.
struct MixerSnapshot
{
    std::string Name;
    std::map<std::string, float> Decibels; // by group
};
BOOST_DESCRIBE_STRUCT(MixerSnapshot, (), (Name, Decibels))

struct MixerSettings
{
    // Each group and the parameter that sets its volume, such as "Music" and "MusicVolume".
    std::map<std::string, std::string> Groups;
    std::vector<MixerSnapshot> Snapshots;
};
BOOST_DESCRIBE_STRUCT(MixerSettings, (), (Groups, Snapshots))

// The loudspeakers, through OpenAL. Without any it keeps time in silence and says so in the log.
class SoundOutput final : public ISoundDevice
{
public:
    explicit SoundOutput(const MixerSettings& settings);
    ~SoundOutput() override;

    std::unique_ptr<ISoundSource> MakeSource() override;
    IMixer& Mixer() override;
    void SetPaused(bool isPaused) override;

    // Once a frame, in real time: moves transitions on.
    void Advance(float seconds);

private:
    struct Device;

    std::unique_ptr<Device> _device;
};

} // namespace Engine
