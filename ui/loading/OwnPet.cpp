/*
 * Shows the player's own pet each time the object is activated, as either the cat or the dog.
 */
#include "ui/loading/OwnPet.h"

#include "engine/stage/Object.h"

namespace Vorsk::Shared
{

void OwnPet::OnActivate()
{
    // A player without a pet gets the default one.
    const Online::PlayerPet pet = _profiles->PlayerUserProfile().pet.value_or(Online::PlayerPet{});
    const bool isDog = pet.type == Online::PetType::Dog;
    Cat->Owner().SetActive(!isDog);
    Dog->Owner().SetActive(isDog);
    (isDog ? Dog : Cat)->SetColorAndPattern(pet.colorId, pet.patternId);
}

} // namespace Vorsk::Shared
