#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "online/PlayerRecords.h"
#include "online/SocialRecords.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

enum class FriendshipResult
{
    Success = 0,
    ConnectionError = 1,
    NoFreeFriendSlots = 2, // of the player's own
    Failed = 3,
    OtherHasNoFreeSlots = 4,
    TooManyRequests = 5
};

// The player's friends and those whom he has asked. Who asks him is in the inbox; he accepts by asking back.
class IFriendManager
{
public:
    // Friends and requests share them.
    static constexpr int MaxFriends = 20;

    virtual ~IFriendManager() = default;

    Engine::Event<> OnFriendsUpdated;

    virtual int AssignedFriendCount() const = 0;
    virtual const std::vector<Online::PlayerFriendship>& Friends() const = 0;
    virtual const std::vector<Online::PlayerFriendship>& PendingFriends() const = 0;
    // Without those whose profile can't be had.
    virtual const std::vector<Online::UserProfile>& FriendProfiles() const = 0;
    virtual const std::vector<Online::UserProfile>& PendingFriendProfiles() const = 0;

    virtual bool IsFriend(std::int64_t userId) const = 0;
    virtual bool IsPendingFriend(std::int64_t userId) const = 0;
    virtual int GetAvailableFriendSlots() const = 0;

    virtual Engine::Task<> RefreshFriends() = 0;
    virtual Engine::Task<bool> RemoveFriend(std::int64_t userId) = 0;
    // The origin tells the analytics where the player asked.
    virtual Engine::Task<FriendshipResult> SendFriendRequest(std::int64_t userId, bool fromCode,
                                                             std::string inviteOrigin) = 0;
};

} // namespace Vorsk::Shared
