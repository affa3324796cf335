#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "people/PlayerTutorialData.h"

#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class ICurrencyInventory;
class IFeatureUnlockManager;
class IFriendManager;
class ILevelProgressionManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class IFriendsLessons;
class MetaNavigationController;
class WorldMissionController;
class WorldPluginManager;

// Takes the player to what opens with the level that he has reached: his first friend, gifts, a race,
// missions.
class UnlockFlow
{
public:
    struct Parties
    {
        std::vector<IFriendsLessons*> FriendsPage; // as long as it is closed, nobody
        Engine::Stage& Stage;
        MetaNavigationController& Navigation;
        WorldPluginManager& Plugins;
        WorldMissionController& Missions;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        Shared::ICurrencyInventory& Inventory;
        Shared::IFriendManager& Friends;
        Shared::IMutableStorage<Shared::PlayerTutorialData>& Lessons;
    };

    explicit UnlockFlow(const Parties& parties);

    // The coin for the player's first gift, once, however he comes home.
    void GiveFirstSocialCoin();
    Engine::Task<> PlayAsync();

private:
    void OpenRace();
    Engine::Task<> IntroduceFirstFriendAsync(IFriendsLessons& page);
    Engine::Task<> ExplainGiftsAsync(IFriendsLessons& page);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
