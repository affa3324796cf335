#pragma once

#include "engine/stage/Assets.h"

#include <filesystem>
#include <set>
#include <string>

namespace Engine
{

// Loads everything below content/ and answers what is wrong, one line each: files that cannot be read,
// unknown components and settings, names of assets and texts that don't exist, clips and timelines that move
// what a template doesn't have. The game itself reads the folders of `others`.
std::set<std::string> FindContentMistakes(const std::filesystem::path& content,
                                          const std::set<std::string>& others, Assets& assets);

} // namespace Engine
