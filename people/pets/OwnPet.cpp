#include "people/pets/OwnPet.h"

namespace Vorsk::Shared
{

void OwnPet::OnActivate()
{
    _pets->SetupUIPet(
        _profiles->PlayerUserProfile().pet.value_or(Online::PlayerPet{.type = Online::PetType::Cat}), *Cat,
        *Dog);
}

} // namespace Vorsk::Shared
