#pragma once

#include <filesystem>

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::Shared
{

// What the templates of plugins have besides the interface kit.
void AddPlugins(Engine::ComponentRegistry& components);

void InstallPlugins(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
