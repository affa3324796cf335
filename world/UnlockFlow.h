#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "levels/FeatureId.h"
#include "people/PlayerTutorialData.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class ICurrencyInventory;
class IFeatureUnlockManager;
class IFriendManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeLessons;
class MetaNavigationController;
class SocialLessons;
class WorldMissionController;
class WorldPluginManager;

// Takes the player to what opens with the level that he has reached: his first friend, gifts, a race,
// missions.
class UnlockFlow
{
public:
    struct Parties
    {
        SocialLessons& FriendsPage;
        Engine::Stage& Stage;
        MetaNavigationController& Navigation;
        WorldPluginManager& Plugins;
        WorldMissionController& MissionsPage;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ICurrencyInventory& Inventory;
        Shared::IFriendManager& Friends;
        HomeLessons& Lessons;
        Shared::IMutableStorage<Shared::PlayerTutorialData>& Record;
        Shared::WorldInputToggler& Input;
    };

    explicit UnlockFlow(const Parties& parties)
        : _with(parties)
    {
    }

    // Ends when the player is back in the yard, where all other news is shown.
    Engine::Task<> PlayAsync();

private:
    void OpenRace();
    // When the player has closed the window that explains it.
    Engine::Task<> FinishAsync(Shared::FeatureId lesson, Engine::Task<> window);
    Engine::Task<> IntroduceFirstFriendAsync();
    Engine::Task<> ExplainGiftsAsync();
    Engine::Task<> AwaitReturnAsync();

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
