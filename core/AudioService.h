#pragma once

#include "core/AudioEvents.h"

namespace Vorsk::Audio
{

// Plays sounds by what happened. The emitter is the id of the scene object that a sound belongs to, so that
// it can be stopped there; 0 is nobody's.
class IAudioService
{
public:
    virtual ~IAudioService() = default;

    virtual void PlayEvent(AudioEvents event, int emitter = 0) = 0;
    virtual void StopEvent(AudioEvents event, int emitter = 0) = 0;
};

class SilentAudioService final : public IAudioService
{
public:
    void PlayEvent(AudioEvents, int) override {}
    void StopEvent(AudioEvents, int) override {}
};

} // namespace Vorsk::Audio
