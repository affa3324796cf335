#pragma once

namespace Engine
{
class Assets;
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Game
{

// What the templates in content/game/session/ have besides the interface kit.
void AddSession(Engine::ComponentRegistry& components);

// Everything around the board of the player's own level. The scene's object gets the screens for its end.
void InstallSession(Engine::ContainerBuilder& builder, Engine::Assets& assets, Engine::Object& scene);

} // namespace Vorsk::Game
