#pragma once

#include "engine/base/DateTime.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// Another player's pet in the yard, or the own one that recovers. It eats as many times as it was worth when
// it was collected.
struct CollectedPet
{
    std::int64_t UserId = 0;
    Engine::DateTime CollectedAt = {};
    std::int32_t StartFoodAmount = 0;
    std::int32_t EatenFoodAmount = 0;

    bool FinishedEating() const { return EatenFoodAmount == StartFoodAmount; }
    std::int32_t RemainingFoodAmount() const { return StartFoodAmount - EatenFoodAmount; }
};
BOOST_DESCRIBE_STRUCT(CollectedPet, (), (UserId, CollectedAt, StartFoodAmount, EatenFoodAmount))

// The yard, and what has become of the player's own pet.
struct SaveLureData
{
    Engine::DateTime PlayerPetLureTime = {}; // or when it came home
    bool PlayerPetLured = false;
    std::int64_t PlayerPetLuredId = 0; // who lured it last
    std::vector<CollectedPet> SavedPets = {};
    std::vector<CollectedPet> LuredPets = {};
    std::vector<std::int64_t> RevengeTargets = {};
    // Who had eaten up when the last period ended. They stay until home has shown how they leave.
    std::vector<CollectedPet> FormerSavedPets = {};
    std::vector<CollectedPet> FormerLuredPets = {};

    // The oldest first.
    std::vector<CollectedPet> AllPets() const;
};
BOOST_DESCRIBE_STRUCT(SaveLureData, (),
                      (PlayerPetLureTime, PlayerPetLured, PlayerPetLuredId, SavedPets, LuredPets,
                       RevengeTargets, FormerSavedPets, FormerLuredPets))

} // namespace Vorsk::Shared
