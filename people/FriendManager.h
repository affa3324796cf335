#pragma once

#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerMemory.h"
#include "people/IFriendManager.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class IUserProfileManager;

namespace Online
{
class IInboxManager;
class IRPCHandler;
} // namespace Online

class FriendManager final : public IFriendManager
{
public:
    FriendManager(IMutableStorage<Online::PlayerFriends>& storage, IUserProfileManager& profiles,
                  Online::IRPCHandler& rpcHandler, Online::IInboxManager& inbox,
                  Dorvik::Events::Meta& tracking, const Online::ICurrentUser& user);

    int AssignedFriendCount() const override { return static_cast<int>(_storage.Data().assignedCount); }
    const std::vector<Online::PlayerFriendship>& Friends() const override { return _storage.Data().list; }
    const std::vector<Online::PlayerFriendship>& PendingFriends() const override
    {
        return _storage.Data().pending;
    }
    const std::vector<Online::UserProfile>& FriendProfiles() const override { return _profiles->Friends; }
    const std::vector<Online::UserProfile>& PendingFriendProfiles() const override
    {
        return _profiles->Pending;
    }

    bool IsFriend(std::int64_t userId) const override;
    bool IsPendingFriend(std::int64_t userId) const override;
    int GetAvailableFriendSlots() const override;

    Engine::Task<> RefreshFriends() override { return _storage.LoadAsync(); }
    Engine::Task<bool> RemoveFriend(std::int64_t userId) override { return _tasks.Run(RemoveAsync(userId)); }
    Engine::Task<FriendshipResult> SendFriendRequest(std::int64_t userId, bool fromCode,
                                                     std::string inviteOrigin) override
    {
        return _tasks.Run(RequestAsync(userId, fromCode, std::move(inviteOrigin)));
    }

private:
    struct Profiles
    {
        std::vector<Online::UserProfile> Friends = {};
        std::vector<Online::UserProfile> Pending = {};
    };

    Engine::Task<bool> RemoveAsync(std::int64_t userId);
    Engine::Task<FriendshipResult> RequestAsync(std::int64_t userId, bool fromCode, std::string inviteOrigin);
    void PopulateOfflineData();
    Engine::Task<> PopulateDataAsync();
    Engine::Task<> AddPendingAsync(std::int64_t userId);
    void ForgetRequestsOfFriends();
    Engine::Task<> ForgetRequestsAsync(std::int64_t userId);
    void Update(const Online::UserProfile& player);
    void HearOfAnswers();

    IMutableStorage<Online::PlayerFriends>& _storage;
    IUserProfileManager& _players;
    Online::IRPCHandler& _rpcHandler;
    Online::IInboxManager& _inbox;
    Dorvik::Events::Meta& _tracking;
    const Online::ICurrentUser& _user;
    Online::PlayerMemory<Profiles> _profiles;
    int _populations = 0;
    Engine::Connection _dataUpdated;
    Engine::Connection _profileUpdated;
    Engine::Connection _inboxLoaded;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
