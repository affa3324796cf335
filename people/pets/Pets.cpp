/*
 * Registers the pet components and tells the container how to make the pet services. The
 * definitions are read from their file when the registry is made, not when it is installed.
 */
#include "people/pets/Pets.h"

#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/DataReader.h"
#include "people/pets/PetClick.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetSequencer.h"

#include <memory>

namespace Vorsk::Shared
{

void AddPets(Engine::ComponentRegistry& components)
{
    components.Add<PetAnimator>();
    components.Add<PetColorPattern>();
    components.Add<PetView>();
    components.Add<PetClick>();
    components.Add<PetSequencer>();
}

void InstallPets(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    // The path is captured by copy, since the lambda may run after this function has returned and
    // the caller's path is gone.
    builder.Single<PetRegistry>(
        [content](Engine::Scope& services)
        {
            return std::make_unique<PetRegistry>(Engine::ReadRecordFile<PetRegistry>(
                content, "lookups/Pets.json", services.Get<Engine::Assets>()));
        });
    builder.Single<PetFactory>();
}

} // namespace Vorsk::Shared
