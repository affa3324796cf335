#include "people/SaveLureData.h"

#include <algorithm>

namespace Vorsk::Shared
{

std::vector<CollectedPet> SaveLureData::AllPets() const
{
    std::vector<CollectedPet> pets = SavedPets;
    pets.insert(pets.end(), LuredPets.begin(), LuredPets.end());
    std::ranges::stable_sort(pets, {}, &CollectedPet::CollectedAt);
    return pets;
}

} // namespace Vorsk::Shared
