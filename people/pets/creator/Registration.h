#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Shared
{

// The screens on which a player makes a pet.
void AddPetCreator(Engine::ComponentRegistry& components);
// PetCreatorController, and what it needs of a scene that shows people/pets/Workshop.
void InstallPetCreator(Engine::ContainerBuilder& builder, Engine::Object& workshop);

} // namespace Vorsk::Shared
