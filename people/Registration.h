#pragma once

#include <filesystem>

namespace Engine
{
class ContainerBuilder;
}

namespace Vorsk::Shared
{

// Profiles, friends, gifts and pets, which live as long as the game. They expect the online client and the
// economy.
void InstallPeople(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
