#include "events/PetWhereabouts.h"

#include "events/EndOfContentManager.h"
#include "events/WorldEventManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"

namespace Vorsk::Shared
{

// The show after the last level has a yard of its own.
bool PetWhereabouts::IsAway() const
{
    return _events.IsParticipating(Online::EventId::EndOfContent)
               ? _show.IsPlayerPetLured()
               : _yard.IsPlayerPetLured() && !_yard.IsPlayerPetEating();
}

std::optional<Online::PlayerPet> PetWhereabouts::PetAtHome() const
{
    const Online::UserProfile& player = _profiles.PlayerUserProfile();
    return HasValidPet(&player) && !IsAway() ? player.pet : std::nullopt;
}

} // namespace Vorsk::Shared
