#pragma once

#include "engine/base/DateTime.h"
#include "online/PlayerRecords.h"

#include <chrono>
#include <string>

// Questions asked of a profile, which may be missing.
namespace Vorsk::Shared
{

inline constexpr std::chrono::minutes OnlineTimeout{15};

bool IsOnline(const Online::UserProfile& profile, Engine::DateTime now);
bool HasValidPet(const Online::UserProfile* profile);
// The player has chosen a name and a face.
bool HasSetupProfile(const Online::UserProfile* profile);

Online::PetType PetTypeOf(const Online::UserProfile& profile);
// Also of who hasn't chosen one yet, or has left the game.
std::string NameOf(const Online::UserProfile& profile);
// Also of one that its owner has no more: news still tell of it.
std::string PetNameOf(const Online::UserProfile& profile);
// A player without a pet plays for the dogs.
Online::PetType TeamOf(const Online::UserProfile& profile);
// The other team.
Online::PetType Opposite(Online::PetType type);

} // namespace Vorsk::Shared
