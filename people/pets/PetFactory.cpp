/*
 * Turns pet records into dressed figures: it finds the definition for the type, instantiates its
 * prefab under the parent and applies the coat. The record's type goes through KnownPetType before
 * each lookup, and without a definition the callers get null or a logged error. SetupUIPet dresses
 * figures that exist already, while CreateRandomPet makes just a record, which can then be passed
 * to the others.
 */
#include "people/pets/PetFactory.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "people/KnownPets.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace Vorsk::Shared
{

namespace
{

constexpr std::array<std::int64_t, 10> colors{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
// The ids a random pet can draw. Cats never get pattern 4 and dogs never get 1, while 0 is open to
// both.
constexpr std::array<std::int64_t, 10> catPatterns{0, 1, 2, 3, 5, 6, 7, 8, 9, 10};
constexpr std::array<std::int64_t, 10> dogPatterns{0, 2, 3, 4, 5, 6, 7, 8, 9, 10};

} // namespace

// The pointer leads into Definitions, so it holds only as long as that vector isn't changed. Of
// two definitions with one type the first wins.
const PetDefinition* PetRegistry::GetPetDefinition(Online::PetType type) const
{
    const auto found = std::ranges::find(Definitions, type, &PetDefinition::Type);
    return found == Definitions.end() ? nullptr : &*found;
}

Engine::Object* PetFactory::Make(const Engine::AssetPath<Engine::Template>& prefab,
                                 const Online::PlayerPet& pet, Engine::Object& parent) const
{
    // The coat may sit anywhere in the new tree, and a prefab without one is returned undressed.
    // The type isn't set here, so the choice of nose follows the PetType that the prefab carries.
    Engine::Object& made = parent.Stage().Instantiate(_assets.Get<Engine::Template>(prefab.Path), parent);
    if (auto* coat = made.FindInTree<PetColorPattern>())
        coat->SetColorAndPattern(pet.colorId, pet.patternId);
    return &made;
}

PetView* PetFactory::GetWorldPet(const Online::PlayerPet& pet, Engine::Object& parent) const
{
    const PetDefinition* definition = _registry.GetPetDefinition(KnownPetType(pet.type));
    return definition ? &Make(definition->WorldPet, pet, parent)->Get<PetView>() : nullptr;
}

Engine::Object* PetFactory::GetUIPet(const Online::PlayerPet& pet, Engine::Object& parent) const
{
    const PetDefinition* definition = _registry.GetPetDefinition(KnownPetType(pet.type));
    return definition ? Make(definition->UIPet, pet, parent) : nullptr;
}

void PetFactory::SetupUIPet(const Online::PlayerPet& pet, PetColorPattern& view) const
{
    if (!_registry.GetPetDefinition(KnownPetType(pet.type)))
        return Debug::LogError("Invalid pet insertion");
    // The type goes first, because SetColorAndPattern reads it to choose the nose.
    view.SetPetType(KnownPetType(pet.type));
    view.SetColorAndPattern(pet.colorId, pet.patternId);
}

PetColorPattern& PetFactory::SetupUIPet(const Online::PlayerPet& pet, PetColorPattern& cat,
                                        PetColorPattern& dog) const
{
    // Any type other than Cat shows the dog's figure.
    const bool isCat = pet.type == Online::PetType::Cat;
    cat.Owner().SetActive(isCat);
    dog.Owner().SetActive(!isCat);
    PetColorPattern& view = isCat ? cat : dog;
    SetupUIPet(pet, view);
    return view;
}

Online::PlayerPet PetFactory::CreateRandomPet(Online::PetType type) const
{
    // Draws an index and not an id: index 3 is pattern 3 for a cat but pattern 4 for a dog.
    const auto pick = [this](const auto& ids)
    { return ids[static_cast<std::size_t>(Core::PickIndex(_random, static_cast<int>(ids.size())))]; };
    Online::PlayerPet pet{.type = type};
    pet.colorId = pick(colors);
    pet.patternId = pick(type == Online::PetType::Cat ? catPatterns : dogPatterns);
    return pet;
}

} // namespace Vorsk::Shared
