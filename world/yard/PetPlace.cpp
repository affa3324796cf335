/*
 * Switches a pet's place between cushion and flowers, ending any arrival clip first; types other
 * than Cat get the dog's clip.
 */
#include "world/yard/PetPlace.h"

namespace Vorsk::World
{

void PetPlace::SetTaken(bool isTaken)
{
    Ceremony->Stop();
    Cushion->SetActive(isTaken);
    Flowers->SetActive(!isTaken);
}

void PetPlace::Welcome(Shared::Online::PetType type)
{
    Ceremony->Play(type == Shared::Online::PetType::Cat ? "Cat" : "Dog");
}

} // namespace Vorsk::World
