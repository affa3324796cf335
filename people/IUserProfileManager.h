#pragma once

#include "core/caches/Deferred.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

using DeferredProfile = DeferredPtr<std::int64_t, Online::UserProfile>;

// Where the game gets every profile from: the player's own, those of others by their id, and those of players
// who exist only on this device and have negative ids.
class IUserProfileManager
{
public:
    // Asks for a made-up player whom nobody has met.
    static constexpr std::int64_t FreshId = -1;

    virtual ~IUserProfileManager() = default;

    // The server has told something new of another player.
    Engine::Event<const Online::UserProfile&> OnUserProfileUpdated;
    // The player has given himself or his pet another look or name.
    Engine::Event<const Online::UserProfile&> OnPlayerChanged;

    // The server doesn't know him any more.
    Engine::Event<std::int64_t> OnUserGone;

    virtual std::int64_t LocalUserId() const = 0;
    virtual const std::vector<std::string>& LocalUserRoles() const = 0;

    virtual DeferredProfile FindUserProfile(std::int64_t userId) = 0;
    // Forgets a profile without an avatar or a pet, so that it is asked for again.
    virtual DeferredProfile FindUserProfileSecure(std::int64_t userId) = 0;
    // In the order of the ids. Who can't be found is missing in his place.
    virtual Engine::Task<std::vector<std::optional<Online::UserProfile>>>
    FindUserProfiles(std::vector<std::int64_t> userIds) = 0;
    // Of who has changed since he was asked for, OnUserProfileUpdated tells.
    virtual void RefreshUserProfile(std::int64_t userId) = 0;

    virtual const Online::UserProfile& PlayerUserProfile() const = 0;
    virtual void RefreshPlayer() = 0;
    virtual Engine::Task<> SavePet(Online::PlayerPet pet) = 0;
    virtual void SaveAvatar(std::string name, Online::PlayerAvatar avatar) = 0;

    // A made-up player whom nobody has met. He is forgotten, unless RandomUserProfile is asked for him.
    virtual Online::UserProfile DrawStranger(Online::PetType petType) const = 0;
    // The same id always gives the same player.
    virtual Online::UserProfile RandomUserProfile(Online::PetType petType, std::int64_t userId) = 0;
    virtual Online::UserProfile GetOnboardingDummyProfile() = 0;
    // Of the other team.
    virtual Online::UserProfile GetPlayerNemesisProfile(Online::PetType ownType) = 0;
    // For tests of a new player.
    virtual Engine::Task<> GenerateAutoFilledProfile() = 0;
};

// Those that are known now.
std::vector<Online::UserProfile> UserIdListToProfiles(IUserProfileManager& manager,
                                                      std::span<const std::int64_t> userIds);

} // namespace Vorsk::Shared
