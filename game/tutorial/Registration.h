#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Game
{

// What teaches the player on the board: content/game/tutorial/.
void AddLevelTutorials(Engine::ComponentRegistry& components);
// For the scene of a level, which has a TutorialSettings and an arrow.
void InstallLevelTutorials(Engine::ContainerBuilder& builder, const Engine::Object& scene);

} // namespace Vorsk::Game
