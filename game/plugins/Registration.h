#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Game
{

// What the live events do in a level. It expects the level's session.
void AddLevelPlugins(Engine::ComponentRegistry& components);
void InstallLevelPlugins(Engine::ContainerBuilder& builder, Engine::Object& scene);

} // namespace Vorsk::Game
