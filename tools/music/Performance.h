#pragma once

#include "engine/base/Sound.h"
#include "tools/music/Score.h"

namespace Engine
{

// Plays a score with the sound font, for the build. The clip is as loud as all music, and loops without a
// seam when the score does. Raises an error for what cannot be played, and without the sound font.
SoundClip Perform(const Score& score, const Orchestra& orchestra);

// Reads content/music/NAME.json and performs it.
SoundClip PerformFile(const std::filesystem::path& content, const std::string& name);

} // namespace Engine
