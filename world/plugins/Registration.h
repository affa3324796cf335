#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// What the live events do at home. It expects the screens and effects of home.
void AddWorldPlugins(Engine::ComponentRegistry& components);
void InstallWorldPlugins(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
