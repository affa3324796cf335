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
// PetCreatorController, for people/pets/Workshop. The scene around it has a LazyPrefabLoader and a
// WorldInputToggler.
void InstallPetCreator(Engine::ContainerBuilder& builder, Engine::Object& workshop);

} // namespace Vorsk::Shared
