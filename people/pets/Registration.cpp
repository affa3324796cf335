/*
 * Registers the pet components, the player's own pet among them, and installs the definitions
 * together with the factory that uses them.
 */
#include "people/pets/Registration.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/InstallRecord.h"
#include "people/pets/OwnPet.h"
#include "people/pets/PetClick.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetSequencer.h"

namespace Vorsk::Shared
{

void AddPets(Engine::ComponentRegistry& components)
{
    components.Add<PetAnimator>();
    components.Add<PetColorPattern>();
    components.Add<PetView>();
    components.Add<PetClick>();
    components.Add<PetSequencer>();
    components.Add<OwnPet>();
}

void InstallPets(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    Engine::InstallRecord<PetRegistry>(builder, content, "lookups/Pets.json");
    // PetFactory keeps a reference to the PetRegistry, so it can't do without the record above,
    // which has to live as long as it does.
    builder.Single<PetFactory>();
}

} // namespace Vorsk::Shared
