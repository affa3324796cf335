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
// PetCreatorController, for people/pets/Workshop, or for a scene that only lets players change their pet.
// There is a LazyPrefabLoader and a WorldInputToggler around it.
void InstallPetCreator(Engine::ContainerBuilder& builder, Engine::Object& workshop);

} // namespace Vorsk::Shared
