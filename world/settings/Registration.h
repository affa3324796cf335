#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::World
{

void AddSettings(Engine::ComponentRegistry& components);
// For the whole game.
void InstallAccountChange(Engine::ContainerBuilder& builder);
// For home.
void InstallSettings(Engine::ContainerBuilder& builder);

} // namespace Vorsk::World
