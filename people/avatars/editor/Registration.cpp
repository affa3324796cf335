/*
 * Registers the avatar editor in two separate steps: its view as a component type, its controller
 * as a Single of the container builder.
 */
#include "people/avatars/editor/Registration.h"

#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "people/avatars/editor/AvatarEditorView.h"

namespace Vorsk::Shared
{

void AddAvatarEditor(Engine::ComponentRegistry& components)
{
    components.Add<AvatarEditorView>();
}

void InstallAvatarEditor(Engine::ContainerBuilder& builder)
{
    builder.Single<AvatarEditorController>();
}

} // namespace Vorsk::Shared
