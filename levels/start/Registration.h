#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
class Object;
} // namespace Engine

namespace Vorsk::Shared
{

// What the templates in content/levelstart/ have besides the interface kit.
void AddLevelStart(Engine::ComponentRegistry& components);

// The way into a level, which lives as long as the game. Its popups are below `popups`. It expects the
// economy, the shop, the lookups, a LoadingScreen, an ISceneLoader and a LocalizationUtil.
void InstallLevelStart(Engine::ContainerBuilder& builder, Engine::Object& popups);

} // namespace Vorsk::Shared
