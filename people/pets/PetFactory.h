#pragma once

#include "core/Random.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "online/PlayerRecords.h"
#include "people/pets/PetColorPattern.h"
#include "people/pets/PetView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

struct PetDefinition
{
    Online::PetType Type = Online::PetType::NotChosen;
    Engine::AssetPath<Engine::Template> WorldPet; // with a PetView
    Engine::AssetPath<Engine::Template> UIPet;    // for a canvas
};
BOOST_DESCRIBE_STRUCT(PetDefinition, (), (Type, WorldPet, UIPet))

// content/lookups/Pets.json
struct PetRegistry
{
    std::vector<PetDefinition> Definitions;

    // None when there is no such pet.
    const PetDefinition* GetPetDefinition(Online::PetType type) const;
};
BOOST_DESCRIBE_STRUCT(PetRegistry, (), (Definitions))

// Makes pets as their records describe them. Without a definition of their type there is none.
class PetFactory
{
public:
    PetFactory(const PetRegistry& registry, Engine::Assets& assets, Core::RandomSource& random)
        : _registry(registry)
        , _assets(assets)
        , _random(random)
    {
    }

    PetView* GetWorldPet(const Online::PlayerPet& pet, Engine::Object& parent) const;
    // Stands on the lower edge of its rectangle and fills it; Rect::Stretch gives it that of its parent.
    Engine::Object* GetUIPet(const Online::PlayerPet& pet, Engine::Object& parent) const;
    // Dresses one that is there.
    void SetupUIPet(const Online::PlayerPet& pet, PetColorPattern& view) const;
    // Shows and dresses the right one of two that share a place, and hides the other. Answers which.
    PetColorPattern& SetupUIPet(const Online::PlayerPet& pet, PetColorPattern& cat,
                                PetColorPattern& dog) const;

    Online::PlayerPet CreateRandomPet(Online::PetType type) const;

private:
    Engine::Object* Make(const Engine::AssetPath<Engine::Template>& prefab, const Online::PlayerPet& pet,
                         Engine::Object& parent) const;

    const PetRegistry& _registry;
    Engine::Assets& _assets;
    Core::RandomSource& _random;
};

} // namespace Vorsk::Shared
