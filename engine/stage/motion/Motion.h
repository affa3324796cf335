#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/ComponentType.h"

#include <filesystem>

namespace Engine
{

void AddMotion(ComponentRegistry& components);  // ClipPlayer, TimelinePlayer
void AddFigures(ComponentRegistry& components); // Skeleton, ParticleSystem, Trail

void AddClips(Assets& assets, const std::filesystem::path& content);     // Clip, Timeline
void AddSkeletons(Assets& assets, const std::filesystem::path& content); // SkeletonData

} // namespace Engine
