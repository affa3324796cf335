#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/ComponentType.h"

#include <filesystem>

// What templates of every game can use, and how each kind of file in content/ becomes an asset, with the
// placeholder for a damaged one. Motion.h, Sounds.h and Interface.h bring the same of their folders.
namespace Engine
{

void AddDrawing(ComponentRegistry& components); // SpriteRenderer, SpriteMask, MaskGroup, Camera, Text

// Where the build puts all of content/, beside the program.
std::filesystem::path ContentFolder();

void AddPictures(Assets& assets, const std::filesystem::path& content); // Sprite, Font and the next ones
void AddStyles(Assets& assets, const std::filesystem::path& content);   // TextStyle, Coloring
void AddTemplates(Assets& assets, const std::filesystem::path& content, const ComponentRegistry& components);

} // namespace Engine
