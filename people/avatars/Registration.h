#pragma once

#include <filesystem>

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::Shared
{

// Figures of players: content/people/avatars/.
void AddAvatars(Engine::ComponentRegistry& components);

// AvatarFactory and what it needs, and the colours of people.
void InstallAvatars(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
