#pragma once

#include "engine/base/Sound.h"

#include <string>
#include <string_view>

namespace Engine
{

// The bytes of a WAV file.
std::string ToWav(const SoundClip& clip);
// Reads what the other has written. Raises an error for everything else.
SoundClip FromWav(std::string_view bytes);

} // namespace Engine
