/*
 * Dresses the player's pet on activation and at every change of the player. While it is away both
 * figures are hidden; a player without a pet gets a Cat.
 */
#include "people/pets/OwnPet.h"

namespace Vorsk::Shared
{

void OwnPet::OnActivate()
{
    _changed = _profiles->OnPlayerChanged.Connect([this](const Online::UserProfile&) { Dress(); });
    Dress();
}

void OwnPet::Dress()
{
    if (_whereabouts->IsAway())
    {
        Cat->Owner().SetActive(false);
        Dog->Owner().SetActive(false);
        return;
    }
    _pets->SetupUIPet(
        _profiles->PlayerUserProfile().pet.value_or(Online::PlayerPet{.type = Online::PetType::Cat}), *Cat,
        *Dog);
}

} // namespace Vorsk::Shared
