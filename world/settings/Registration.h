#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::World
{

void AddSettings(Engine::ComponentRegistry& components);
void InstallSettings(Engine::ContainerBuilder& builder);

} // namespace Vorsk::World
