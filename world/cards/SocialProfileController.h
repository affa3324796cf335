#pragma once

#include "core/caches/Deferred.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"
#include "online/ProgressRecords.h"
#include "people/cards/IPlayerCards.h"
#include "people/cards/PlayerProfileView.h"

#include <cstdint>
#include <utility>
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
class AvatarEditorController;
class IFeatureUnlockManager;
class IFriendManager;
class IUserProfileManager;
class LazyPrefabLoader;
class PetCreatorController;
class SaveLureManager;
class UserStatsManager;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeView;
class MetaTopAreaController;
class OnlineCheck;
class WorldUIController;

// Opens the card of any player, and does what its buttons ask for: friendship, a prank, and on the player's
// own card a new look for himself and his pet.
class SocialProfileController final : public Shared::IPlayerCards
{
public:
    struct Parties
    {
        Shared::IUserProfileManager& Profiles;
        Shared::UserStatsManager& Stats;
        const Shared::IFeatureUnlockManager& Features;
        Shared::SaveLureManager& SaveLure;
        Shared::IFriendManager& Friends;
        const WorldUIController& Views;
        Shared::AvatarEditorController& AvatarEditor;
        Shared::PetCreatorController& PetCreator;
        HomeView& Yard;
        MetaTopAreaController& TopArea;
        Dorvik::Events::Meta& Tracking;
        Shared::LazyPrefabLoader& Popups;
        const Shared::Online::IConnectionHandler& Connection;
        const OnlineCheck& Online;
        Engine::Stage& Stage;
        Engine::TaskScope& App; // for what goes on when the player leaves home
    };

    explicit SocialProfileController(const Parties& parties)
        : _with(parties)
    {
    }

    // The latest one wins, whenever its answers come.
    void Show(Shared::Online::UserProfile profile) override
    {
        _opening.End();
        _opening.Start(ShowAsync(std::move(profile)));
    }
    // Whether his card offers it.
    bool CanBeLured(const Shared::Online::UserProfile& player) const;

private:
    using DeferredStats = Shared::DeferredPtr<std::int64_t, Shared::Online::UserStats>;

    Engine::Task<> ShowAsync(Shared::Online::UserProfile profile);
    DeferredStats FindStats(std::int64_t userId) const;
    void Follow(Shared::IDeferred<std::int64_t, Shared::Online::UserStats>& stats);
    void Listen();
    void Fill();
    void Offer();
    bool IsOwn(std::int64_t userId) const;

    Engine::Task<> AddFriendAsync();
    Engine::Task<> RemoveFriendAsync();
    Engine::Task<> RevengeAsync();
    Engine::Task<> EditAvatarAsync();
    Engine::Task<> EditPetAsync();

    const Parties _with;
    Engine::Ref<Shared::PlayerProfileView> _view;
    Shared::Online::UserProfile _currentProfile;
    bool _isFriend = false;
    std::vector<Engine::Connection> _clicks;
    Engine::Connection _profileChanged;
    Engine::Connection _friendsChanged;
    Engine::Connection _statsKnown;
    Engine::Connection _connected;
    Engine::TaskScope _opening;
    Engine::TaskScope _editing; // one thing at a time
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
