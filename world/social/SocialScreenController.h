#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"
#include "world/screens/LatePage.h"

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class BackToSocialManager;
class ICurrencyInventory;
class IExtraLifeManager;
class IFeatureUnlockManager;
class IFriendManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LifeManager;
class SaveLureManager;
class SocialContactRequestView;
class SocialContactView;
class SocialGiftManager;
class SocialScreenView;

namespace Online
{
class IConnectionHandler;
class IInboxManager;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaNavigationController;
class NavBarView;
class OnlineCheck;
class SocialProfileController;

enum class SocialTab
{
    Friends = 0,
    Revenge = 1,
    Requests = 2,
    Search = 3
};

// The friends' page: who lives in its house, what waits there, and which tab is open. What else happens on a
// tab has a class of its own.
class SocialScreenController final : public Engine::IStartable
{
public:
    struct Parties
    {
        Shared::IFriendManager& Friends;
        Shared::IUserProfileManager& Profiles;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        Shared::BackToSocialManager& Seen;
        const Shared::SaveLureManager& SaveLure;
        const Shared::Online::IInboxManager& Inbox;
        Shared::ICurrencyInventory& Inventory;
        Shared::SocialGiftManager& Gifts;
        const Shared::IExtraLifeManager& ExtraLives;
        const Shared::LifeManager& Lives;
        Dorvik::Events::Meta& Tracking;
        Engine::Stage& Stage;
        MetaNavigationController& Navigation;
        NavBarView& NavBar;
        Shared::SocialScreenView& Screen;
        Shared::SocialContactView& Contacts;
        Shared::SocialContactRequestView& Requests;
        SocialProfileController& Cards;
        const OnlineCheck& Online;
        const Shared::Online::IConnectionHandler& Connection;
    };

    explicit SocialScreenController(const Parties& parties)
        : _with(parties)
        , _page(parties.Features, parties.Progression, Shared::FeatureId::Neighbor1)
    {
    }

    void Start() override;

    // Once the player has come far enough.
    bool IsOpen() const { return _page.IsOpen(); }

    void ShowCard(const Shared::Online::UserProfile& player);

    // After the page has turned.
    Engine::Event<SocialTab> OnTabShown;
    void ShowTab(SocialTab tab);
    // It stays open while the player is on another page.
    SocialTab Tab() const { return _tab; }

    // The friends as they are shown, the most advanced first. Their order is that of the slots.
    const std::vector<Shared::Online::UserProfile>& Profiles() const { return _profiles; }
    std::optional<int> IndexOf(std::int64_t userId) const;
    // A slot has been filled anew.
    Engine::Event<> OnFriendSlotsRefreshed;

    void RefreshFriendSlots();
    // Shows what has happened since the player was here last.
    void BackToSocial();
    void RefreshSocialGifts();
    void RefreshExtraLives();
    void RefreshSocialNotifications();

    // While a lesson runs, the slots stay as they are.
    void SetRunningTutorial(bool isRunning) { _runningTutorial = isRunning; }
    Engine::Task<> RevealFirstFriend();

private:
    void OpenPage();
    Engine::Task<> StartOffsetAsync();
    Engine::Task<> TakeBackInvitationAsync(std::int64_t userId);
    void FollowFriends();
    void HideMarks();
    void AskHowFriendsAre();
    Engine::Task<> ArriveAsync();
    Engine::Task<> CountAsync();
    void SocialStartTracking();
    bool HoldsLifeOf(std::int64_t userId) const;
    void RefreshSocialCoins();

    const Parties _with;
    LatePage _page;
    std::int64_t _player = 0; // who is signed in
    SocialTab _tab = SocialTab::Friends;
    bool _runningTutorial = false;
    std::vector<Shared::Online::UserProfile> _profiles;
    std::set<std::int64_t> _takenBack; // invitations, of which the server hears now
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
    Engine::TaskScope _arrival;
    Engine::TaskScope _counting;
};

} // namespace Vorsk::World
