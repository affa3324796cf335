#pragma once

#include <filesystem>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// All of the game that needs neither a stage nor a screen: its rules, its records and the way to its server.
// The device and the platform are registered by whoever runs it.
void InstallGameServices(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
