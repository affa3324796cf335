#pragma once

#include "engine/base/Sound.h"
#include "engine/base/Task.h"
#include "engine/stage/sound/GroupMixer.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

class FrameClock;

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
    // The clips of a group that play now, by their names, and how loud they are: full scale at 1.
    std::map<std::string, float> Heard(std::string_view group) const;

private:
    struct Device;

    Task<> RunAsync(FrameClock& realTime);

    std::unique_ptr<Device> _device;
    Task<> _frames;
};

} // namespace Engine
