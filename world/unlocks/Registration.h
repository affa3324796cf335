#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// What announces the next features, the bar at home and its ladder, and what home explains of them.
void AddUnlocks(Engine::ComponentRegistry& components);
void InstallUnlocks(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
