#pragma once

#include <filesystem>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Levels in their order, which live as long as the game. They expect their stored record, the online
// client, the worker, the key-value store and the live events.
void InstallLevels(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
