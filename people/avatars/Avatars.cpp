/*
 * Makes the avatar components known to the stage and registers the avatar services, with two
 * lookup files read as records.
 */
#include "people/avatars/Avatars.h"

#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/DataReader.h"
#include "people/avatars/AvatarAppearance.h"
#include "people/avatars/AvatarFactory.h"
#include "people/avatars/AvatarView.h"

#include <memory>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// Registers a Record whose factory reads it from a file below content, with the Assets of the
// scope that asks.
template <class Record>
void InstallRecord(Engine::ContainerBuilder& builder, const std::filesystem::path& content,
                   const std::string& file)
{
    // Captured by value: the file name is a temporary at the calls below and is gone when the
    // factory runs later.
    builder.Single<Record>(
        [content, file](Engine::Scope& services)
        {
            return std::make_unique<Record>(
                Engine::ReadRecordFile<Record>(content, file, services.Get<Engine::Assets>()));
        });
}

} // namespace

void AddAvatars(Engine::ComponentRegistry& components)
{
    components.Add<AvatarView>();
    components.Add<AvatarAppearance>();
}

void InstallAvatars(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    InstallRecord<AvatarRegistry>(builder, content, "lookups/Avatars.json");
    InstallRecord<GradientLibrary>(builder, content, "lookups/Gradients.json");
    builder.Single<AvatarFactory>();
}

} // namespace Vorsk::Shared
