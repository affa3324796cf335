/*
 * Keeps two short saved lists of player ids: those whose pets the player saved or lured, and those
 * who caught his pet. Events of the pets fill them through Remember; a new revenge target or a new
 * friendship takes ids out again. Both lists live in one storage, which is saved when an id has
 * come or gone. Profiles aren't kept here but looked up when somebody asks.
 */
#include "people/UserInteractionHistoryManager.h"

#include "people/IFriendManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::UserProfile;

UserInteractionHistoryManager::UserInteractionHistoryManager(
    IMutableStorage<UserInteractionHistoryData>& storage, IUserProfileManager& profiles,
    const IFriendManager& friends, const SaveLureManager& pets)
    : _storage(storage)
    , _profiles(profiles)
    , _friends(friends)
{
    // Loaded before the events are connected, so that no event adds to lists which the load would
    // then replace.
    LoadOrReset(_storage);
    const auto rememberOwner = [this](const UserProfile& owner)
    {
        if (!_friends.IsFriend(owner.id) && owner.id != _profiles.LocalUserId())
            Remember(_storage.Data().PetSaves, owner.id);
    };
    _connections = {pets.OnPlayerSavedPet.Connect(rememberOwner),
                    pets.OnPlayerLuredPet.Connect(rememberOwner),
                    pets.OnPlayerPetCaught.Connect(
                        [this](const UserProfile& catcher) -> Engine::Task<>
                        {
                            Remember(_storage.Data().PlayerPetCatchers, catcher.id);
                            co_return;
                        }),
                    pets.OnRevengeTargetAdded.Connect([this](std::int64_t userId)
                                                      { RemoveFromPlayerPetCatchers(userId); }),
                    friends.OnFriendsUpdated.Connect([this] { ForgetFriends(); })};
}

// Made-up players are nobody to meet again.
void UserInteractionHistoryManager::Remember(std::vector<std::int64_t>& players, std::int64_t userId)
{
    // Who is listed already keeps his place and doesn't move to the end.
    if (userId < 1 || std::ranges::find(players, userId) != players.end())
        return;
    players.push_back(userId);
    // With the ids 1 to 6 in the list, adding 7 leaves 2 to 7: the oldest goes.
    if (players.size() > MaxHistory)
        players.erase(players.begin());
    _storage.Save();
}

void UserInteractionHistoryManager::Forget(std::vector<std::int64_t>& players, std::int64_t userId)
{
    if (std::erase(players, userId) > 0)
        _storage.Save();
}

void UserInteractionHistoryManager::ForgetFriends()
{
    // Cleans the pet saves alone: a friend who caught the pet stays in the other list.
    if (std::erase_if(_storage.Data().PetSaves, [this](std::int64_t id) { return _friends.IsFriend(id); }) >
        0)
        _storage.Save();
}

std::vector<UserProfile> UserInteractionHistoryManager::GetPlayerPetCatchers() const
{
    // Asking for an unknown id also starts its load, so a later call may return more players.
    return UserIdListToProfiles(_profiles, _storage.Data().PlayerPetCatchers);
}

std::vector<UserProfile> UserInteractionHistoryManager::GetPetSaves() const
{
    return UserIdListToProfiles(_profiles, _storage.Data().PetSaves);
}

void UserInteractionHistoryManager::RemoveFromPetSaves(std::int64_t userId)
{
    Forget(_storage.Data().PetSaves, userId);
}

void UserInteractionHistoryManager::RemoveFromPlayerPetCatchers(std::int64_t userId)
{
    Forget(_storage.Data().PlayerPetCatchers, userId);
}

} // namespace Vorsk::Shared
