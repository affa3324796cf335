#pragma once

#include "engine/base/Sound.h"

#include <memory>
#include <string>
#include <string_view>

namespace Engine
{

// The bytes of a WAV file.
std::string ToWav(const SoundClip& clip);
// The sound in what the other has written, which stays where it is. Raises an error for everything else.
SoundClip FromWav(std::string_view bytes, std::shared_ptr<const void> memory);

} // namespace Engine
