/*
 * Remembers other players by id in two saved lists, and gives them out as ids or as profiles.
 * Users of the interface read the lists and take somebody out; adding is left to the events that
 * the class listens to. The ids are all there at once, while a profile may still have to be
 * loaded, so the two answers can differ in length.
 */
#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

class IFriendManager;
class IUserProfileManager;
class SaveLureManager;

// Ids of players, the oldest first.
struct UserInteractionHistoryData
{
    std::vector<std::int64_t> PetSaves = {}; // whose pets the player has saved or lured; no friends
    // Friends may stand here, too.
    std::vector<std::int64_t> PlayerPetCatchers = {};
};
// A field that isn't named here stays unseen by code that walks the described members.
BOOST_DESCRIBE_STRUCT(UserInteractionHistoryData, (), (PetSaves, PlayerPetCatchers))

// Whom the player has met over their pets, to become friends with or to take revenge on.
class IUserInteractionHistoryManager
{
public:
    virtual ~IUserInteractionHistoryManager() = default;

    // The live lists, not a copy: who removes ids while walking one needs a copy of his own.
    virtual const UserInteractionHistoryData& Players() const = 0;
    // Those whose profile is known now.
    virtual std::vector<Online::UserProfile> GetPlayerPetCatchers() const = 0;
    virtual void RemoveFromPetSaves(std::int64_t userId) = 0;
    virtual void RemoveFromPlayerPetCatchers(std::int64_t userId) = 0;
    virtual std::vector<Online::UserProfile> GetPetSaves() const = 0;
};

class UserInteractionHistoryManager final : public IUserInteractionHistoryManager
{
public:
    // For each list by itself, not for both together.
    static constexpr std::size_t MaxHistory = 6;

    UserInteractionHistoryManager(IMutableStorage<UserInteractionHistoryData>& storage,
                                  IUserProfileManager& profiles, const IFriendManager& friends,
                                  const SaveLureManager& pets);

    const UserInteractionHistoryData& Players() const override { return _storage.Data(); }
    std::vector<Online::UserProfile> GetPlayerPetCatchers() const override;
    void RemoveFromPetSaves(std::int64_t userId) override;
    void RemoveFromPlayerPetCatchers(std::int64_t userId) override;
    std::vector<Online::UserProfile> GetPetSaves() const override;

private:
    void Remember(std::vector<std::int64_t>& players, std::int64_t userId);
    void Forget(std::vector<std::int64_t>& players, std::int64_t userId);
    void ForgetFriends();

    IMutableStorage<UserInteractionHistoryData>& _storage;
    IUserProfileManager& _profiles;
    const IFriendManager& _friends;
    // One for each event the constructor connects; a sixth needs a larger array.
    std::array<Engine::Connection, 5> _connections;
};

} // namespace Vorsk::Shared
