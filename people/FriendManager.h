#pragma once

#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "people/IFriendManager.h"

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
                  Online::IRPCHandler& rpcHandler, const Online::IInboxManager& inbox,
                  Dorvik::Events::Meta& tracking);

    int AssignedFriendCount() const override { return static_cast<int>(_storage.Data().assignedCount); }
    const std::vector<Online::PlayerFriendship>& Friends() const override { return _storage.Data().list; }
    const std::vector<Online::PlayerFriendship>& PendingFriends() const override
    {
        return _storage.Data().pending;
    }
    const std::vector<Online::UserProfile>& FriendProfiles() const override { return _friendProfiles; }
    const std::vector<Online::UserProfile>& PendingFriendProfiles() const override
    {
        return _pendingFriendProfiles;
    }

    bool IsFriend(std::int64_t userId) const override;
    bool IsPendingFriend(std::int64_t userId) const override;
    int GetAvailableFriendSlots() const override;

    Engine::Task<> RefreshFriends() override { return _storage.LoadAsync(); }
    Engine::Task<bool> RemoveFriend(std::int64_t userId) override;
    Engine::Task<FriendshipResult> SendFriendRequest(std::int64_t userId, bool fromCode,
                                                     std::string inviteOrigin) override;

private:
    void PopulateOfflineData();
    Engine::Task<> PopulateDataAsync();
    Engine::Task<> AddPendingAsync(std::int64_t userId);
    void HearOfAnswers();

    IMutableStorage<Online::PlayerFriends>& _storage;
    IUserProfileManager& _profiles;
    Online::IRPCHandler& _rpcHandler;
    const Online::IInboxManager& _inbox;
    Dorvik::Events::Meta& _tracking;
    std::vector<Online::UserProfile> _friendProfiles;
    std::vector<Online::UserProfile> _pendingFriendProfiles;
    int _populations = 0;
    Engine::Connection _dataUpdated;
    Engine::Connection _inboxLoaded;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
