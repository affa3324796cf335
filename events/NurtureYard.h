#pragma once

#include "people/SaveLureManager.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Shared
{

// What a finished meal has credited to the feeding event.
struct CollectData
{
    std::int32_t PreviousRewardLevel = 0;
    std::int32_t CurrentRewardLevel = 0;
    std::int32_t CollectedAmount = 0;
    bool WasFinished = false; // all of the event's rewards had been reached before
};

// What a won level has changed in the yard: it brings a pet home, or feeds the one whose turn it is.
struct YardGain
{
    PetCaptureResult Captured = {};
    bool BringsLife = false;                        // from the owner of that pet, a friend
    std::optional<CollectedPet> ProgressedPet = {}; // as it is after its portion
    std::optional<CollectData> Meal = {};           // when that was its last
    bool IsYardFull = false;                        // since this level
};

} // namespace Vorsk::Shared
