#pragma once

namespace Engine
{
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::World
{

// The friends' page. It expects the other screens of home.
void InstallFriends(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::World
