#pragma once

#include "engine/stage/Assets.h"

#include <filesystem>

namespace Engine
{

void AddSounds(Assets& assets, const std::filesystem::path& content); // SoundClip

} // namespace Engine
