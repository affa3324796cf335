#pragma once

#include "online/PlayerRecords.h"

#include <optional>

namespace Vorsk::Shared
{

class EndOfContentManager;
class IUserProfileManager;
class SaveLureManager;
class WorldEventManager;

// Whether the player's own pet is at home. Whoever shows it asks here first, or it would cheer in one place
// while a rival has it in another.
class PetWhereabouts
{
public:
    PetWhereabouts(const IUserProfileManager& profiles, const SaveLureManager& yard,
                   const EndOfContentManager& show, const WorldEventManager& events)
        : _profiles(profiles)
        , _yard(yard)
        , _show(show)
        , _events(events)
    {
    }

    // Somebody has lured it.
    bool IsAway() const;
    // Nor is there one before the player has made it.
    std::optional<Online::PlayerPet> PetAtHome() const;

private:
    const IUserProfileManager& _profiles;
    const SaveLureManager& _yard;
    const EndOfContentManager& _show;
    const WorldEventManager& _events;
};

} // namespace Vorsk::Shared
