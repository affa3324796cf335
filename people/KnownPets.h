#pragma once

#include "online/PlayerRecords.h"

namespace Vorsk::Shared
{

// Players of a newer version may have a pet that this one doesn't know. It looks like a dog.
constexpr Online::PetType KnownPetType(Online::PetType type)
{
    const bool isKnown = type == Online::PetType::NotChosen || type == Online::PetType::Cat;
    return isKnown ? type : Online::PetType::Dog;
}

} // namespace Vorsk::Shared
