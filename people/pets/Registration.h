#pragma once

#include <filesystem>

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::Shared
{

// The figures of cats and dogs: content/people/pets/.
void AddPets(Engine::ComponentRegistry& components);
// PetFactory and what it needs.
void InstallPets(Engine::ContainerBuilder& builder, const std::filesystem::path& content);

} // namespace Vorsk::Shared
