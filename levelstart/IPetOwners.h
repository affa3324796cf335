#pragma once

#include "engine/base/Task.h"
#include "online/PlayerRecords.h"

#include <optional>
#include <vector>

namespace Vorsk::Shared
{

// The players around a pet that is saved or lured.
class IPetOwners
{
public:
    virtual ~IPetOwners() = default;

    virtual const Online::UserProfile& PlayerUserProfile() const = 0;
    // The player's rival from the other team.
    virtual Online::UserProfile GetPlayerNemesisProfile(Online::PetType ownPetType) const = 0;
    // Who has lured the player's own pet away.
    virtual Engine::Task<std::optional<Online::UserProfile>> FindLurerAsync() = 0;
    // Who the player wants to pay back.
    virtual std::vector<Online::UserProfile> GetRevengeTargets() const = 0;
};

} // namespace Vorsk::Shared
