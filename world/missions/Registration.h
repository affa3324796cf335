#pragma once

namespace Engine
{
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// The missions' page of home.
void InstallMissions(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
