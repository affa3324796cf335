#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

namespace Engine
{
class IShareSheet;
}

namespace Vorsk::Shared
{
template <class T>
class IImmutableStorage;
class IFriendManager;
class IUserInteractionHistoryManager;
class IUserProfileManager;
class LocalizationUtil;
class SocialContactView;
class SocialSearchView;

namespace Online
{
class IRPCHandler;
struct InviteCode;
struct OnlineSettings;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class OnlineCheck;
class SocialScreenController;
class WorldUIController;

// The tab for finding friends: by the code that they have shared, and among those whose pets the player has
// saved.
class SocialSearch final : public Engine::IStartable
{
public:
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialSearchView& View;
        Shared::SocialContactView& Contacts;
        const WorldUIController& Views;
        Shared::IFriendManager& Friends;
        Shared::IUserProfileManager& Profiles;
        Shared::IUserInteractionHistoryManager& History;
        Shared::IImmutableStorage<Shared::Online::InviteCode>& OwnCode;
        Shared::Online::IRPCHandler& Server;
        const Shared::Online::OnlineSettings& Settings;
        Engine::IShareSheet& ShareSheet;
        const Shared::LocalizationUtil& Texts;
        const OnlineCheck& Online;
    };

    explicit SocialSearch(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;

private:
    void RefreshSearch();
    Engine::Task<> ShowSaveHistoryAsync();
    void RefreshSaveHistory();
    Engine::Task<> FollowFriendsAsync();
    void ShowFriendship();
    Engine::Task<> RefreshOwnCodeAsync();
    std::string OwnCode() const;
    void Share();
    Engine::Task<> SearchAsync();
    Engine::Task<> AddFoundAsync();
    Engine::Task<> AskFoundAsync();
    Engine::Task<> AddFromHistoryAsync(std::int64_t userId);
    Engine::Task<> AskFromHistoryAsync(std::int64_t userId);

    const Parties _with;
    std::optional<Shared::Online::UserProfile> _searchedProfile; // whom the last search has found
    std::set<std::int64_t> _asked; // of the save history, of which the server hears now
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _refreshing;
    Engine::TaskScope _searching;
    Engine::TaskScope _asking; // one request at a time
    Engine::TaskScope _askingSaved;
};

} // namespace Vorsk::World
