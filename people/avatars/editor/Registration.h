#pragma once

namespace Engine
{
class ComponentRegistry;
class ContainerBuilder;
} // namespace Engine

namespace Vorsk::Shared
{

// The screen on which players make their avatar: content/people/avatars/editor/.
void AddAvatarEditor(Engine::ComponentRegistry& components);
// AvatarEditorController, for a scene with a LazyPrefabLoader and the place of its view.
void InstallAvatarEditor(Engine::ContainerBuilder& builder);

} // namespace Vorsk::Shared
