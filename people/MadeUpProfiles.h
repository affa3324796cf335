#pragma once

#include "online/PlayerRecords.h"

#include <cstdint>

namespace Vorsk::Shared
{

struct RandomProfileSettings;

// Players who exist only on this device. Their ids are negative, and carry the type of the pet in their last
// three digits.

std::int64_t DrawMadeUpId(Online::PetType petType);
Online::PetType PetTypeOfMadeUp(std::int64_t userId);

// The same seed gives the same player on every device.
Online::UserProfile MakeUpProfile(std::int32_t seed, Online::PetType petType,
                                  const RandomProfileSettings& names);

// Whose pet the player saves first, and whose he lures first.
Online::UserProfile MakeOnboardingProfile(const RandomProfileSettings& names);
Online::UserProfile MakeNemesisProfile(Online::PetType ownType, const RandomProfileSettings& names);

} // namespace Vorsk::Shared
