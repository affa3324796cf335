/*
 * Answers small questions about a profile and fills its gaps with defaults, so that callers
 * needn't check for a missing name or pet themselves.
 */
#include "people/UserProfileExtensions.h"

#include "people/KnownPets.h"

namespace Vorsk::Shared
{

bool IsOnline(const Online::UserProfile& profile, Engine::DateTime now)
{
    // Seen 899,999 ms ago is online, 900,000 ms ago is not. A time ahead of this clock gives a
    // negative span and counts as online.
    return std::chrono::milliseconds(now.UnixMilliseconds() - profile.lastSeen) < OnlineTimeout;
}

bool HasValidPet(const Online::UserProfile* profile)
{
    return profile && profile->pet && profile->pet->type != Online::PetType::NotChosen;
}

bool HasSetupProfile(const Online::UserProfile* profile)
{
    return profile && profile->name && !profile->name->empty() && profile->avatar;
}

Online::PetType PetTypeOf(const Online::UserProfile& profile)
{
    return profile.pet ? KnownPetType(profile.pet->type) : Online::PetType::NotChosen;
}

std::string NameOf(const Online::UserProfile& profile)
{
    // An empty name counts as none; the name is read only once it is known to be there.
    return profile.name.value_or("").empty() ? "Player" : *profile.name;
}

std::string PetNameOf(const Online::UserProfile& profile)
{
    return profile.pet && !profile.pet->name.value_or("").empty() ? *profile.pet->name : "Pet";
}

Online::PetType TeamOf(const Online::UserProfile& profile)
{
    return HasValidPet(&profile) ? PetTypeOf(profile) : Online::PetType::Dog;
}

Online::PetType Opposite(Online::PetType type)
{
    // Whatever isn't a cat gets the cats, NotChosen included.
    return type == Online::PetType::Cat ? Online::PetType::Dog : Online::PetType::Cat;
}

} // namespace Vorsk::Shared
