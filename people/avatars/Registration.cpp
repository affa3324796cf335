/*
 * Adds the avatar components to the registry, and registers the factory of avatars together with
 * the two records read from lookup files. Both functions only register; they build no avatar.
 */
#include "people/avatars/Registration.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/InstallRecord.h"
#include "people/avatars/AvatarAppearance.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/AvatarView.h"

namespace Vorsk::Shared
{

void AddAvatars(Engine::ComponentRegistry& components)
{
    components.Add<AvatarView>();
    components.Add<AvatarAppearance>();
}

void InstallAvatars(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    Engine::InstallRecord<AvatarRegistry>(builder, content, "lookups/Avatars.json");
    Engine::InstallRecord<GradientLibrary>(builder, content, "lookups/Gradients.json");
    builder.Single<AvatarFactory>();
}

} // namespace Vorsk::Shared
