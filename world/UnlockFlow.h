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

namespace Vorsk::World
{
class WorldPluginManager;
}

namespace Vorsk::Shared
{
class ICurrencyInventory;
class IFeatureUnlockManager;
class IFriendManager;
class ILevelProgressionManager;

class IFriendsLessons;
class MetaNavigationController;

// Takes the player to what opens with the level that he has reached: his first friend, gifts, a race.
class UnlockFlow
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        MetaNavigationController& Navigation;
        World::WorldPluginManager& Plugins;
        const IFeatureUnlockManager& Features;
        const ILevelProgressionManager& Progression;
        ICurrencyInventory& Inventory;
        IFriendManager& Friends;
        IMutableStorage<PlayerTutorialData>& Lessons;
        std::vector<IFriendsLessons*> FriendsPage; // as long as it is closed, nobody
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

} // namespace Vorsk::Shared
