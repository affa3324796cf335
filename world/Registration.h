#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// What the templates in content/home/ have besides the interface kit.
void AddWorld(Engine::ComponentRegistry& components);

// Everything that lives as long as the world does. Its objects are below `world`.
void InstallWorld(Engine::ContainerBuilder& builder, Engine::Object& world);

} // namespace Vorsk::World
