#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/ComponentType.h"

#include <filesystem>

// What templates of every game can use. Each function is defined beside the components that it registers.
namespace Engine
{

void AddDrawing(ComponentRegistry& components);   // SpriteRenderer, SpriteMask, Camera, Text
void AddInterface(ComponentRegistry& components); // Rect, Canvas, Image, controls, layouts, LocalizedText
void AddMotion(ComponentRegistry& components);    // ClipPlayer, TimelinePlayer
void AddFigures(ComponentRegistry& components);   // Skeleton, ParticleSystem, Trail

// Where the build puts all of content/, beside the program.
std::filesystem::path ContentFolder();

// How each kind of file in content/ becomes an asset, and the placeholder for a damaged one.
void AddPictures(Assets& assets, const std::filesystem::path& content); // Sprite, Font
void AddTemplates(Assets& assets, const std::filesystem::path& content, const ComponentRegistry& components);
void AddClips(Assets& assets, const std::filesystem::path& content);     // Clip, Timeline
void AddSkeletons(Assets& assets, const std::filesystem::path& content); // SkeletonData
void AddSounds(Assets& assets, const std::filesystem::path& content);    // SoundClip

} // namespace Engine
