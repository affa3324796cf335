#include "world/yard/PetPlace.h"

namespace Vorsk::Shared
{

void PetPlace::SetTaken(bool isTaken)
{
    Ceremony->Stop();
    Cushion->SetActive(isTaken);
    Flowers->SetActive(!isTaken);
}

void PetPlace::Welcome(Online::PetType type)
{
    Ceremony->Play(type == Online::PetType::Cat ? "Cat" : "Dog");
}

} // namespace Vorsk::Shared
