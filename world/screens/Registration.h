#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// Home's pages with the bar under them: home/Screens.
void AddHomeScreens(Engine::ComponentRegistry& components);
void InstallHomeScreens(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
