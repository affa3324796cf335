#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// What the templates of the yard have: home/Yard, home/Intro, home/PetTag.
void AddYard(Engine::ComponentRegistry& components);

// The services of the home screen. The yard and the interface are below `world`.
void InstallYard(Engine::ContainerBuilder& builder, Engine::Object& world);

} // namespace Vorsk::World
