#pragma once

namespace Engine
{
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// What flies over home, and how rewards are handed out there. It expects the screens of home.
void InstallHomeEffects(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
