/*
 * Forwards each sound that a timeline starts to the audio service, which is held by reference and
 * must outlive the returned connection.
 */
#pragma once

#include "core/audio/AudioService.h"
#include "engine/base/Event.h"
#include "engine/stage/motion/Timeline.h"

#include <string>

namespace Vorsk::World
{

// Lets a timeline be heard.
inline Engine::Connection PlaySounds(const Engine::TimelinePlayer& player, Audio::IAudioService& audio)
{
    return player.SoundStarted.Connect([&audio](const std::string& sound)
                                       { audio.PlayEvent(Audio::EventId(sound)); });
}

} // namespace Vorsk::World
