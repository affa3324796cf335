#pragma once

#include "engine/base/Sound.h"
#include "engine/base/Task.h"

#include <boost/describe/class.hpp>

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

class FrameClock;

// Named levels of the groups; a group that is not named is at 0.
struct MixerSnapshot
{
    std::string Name;
    std::map<std::string, float> Decibels; // by group
};
BOOST_DESCRIBE_STRUCT(MixerSnapshot, (), (Name, Decibels))

struct MixerSettings
{
    // Each group and the parameter that sets its volume, such as "Music" and "MusicVolume". A snapshot adds
    // to it, so that what is muted stays so.
    std::map<std::string, std::string> Groups;
    std::vector<MixerSnapshot> Snapshots;
};
BOOST_DESCRIBE_STRUCT(MixerSettings, (), (Groups, Snapshots))

enum class SoundTarget
{
    Loudspeakers,
    Recording
};

// OpenAL mixes the sounds, a limiter keeps the sum from being torn, and the loudspeakers play it. Without any
// it keeps time in silence until there are some. When more sounds play than can be mixed, the quietest are
// not heard, but their time goes on.
//
// Its time is that of the frames, never scaled. It outlives its sources.
class SoundOutput final : public ISoundDevice
{
public:
    SoundOutput(const MixerSettings& settings, FrameClock& realTime,
                SoundTarget target = SoundTarget::Loudspeakers);
    ~SoundOutput() override;

    std::unique_ptr<ISoundSource> MakeSource() override;
    IMixer& Mixer() override;
    void SetPaused(bool isPaused) override;

    // What each loudspeaker would play next: 44100 samples a second, full scale at 1. Only for a recording.
    std::vector<float> Record(float seconds);

private:
    struct Device;

    Task<> RunAsync(FrameClock& realTime);

    std::unique_ptr<Device> _device;
    Task<> _frames;
};

} // namespace Engine
