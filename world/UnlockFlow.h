#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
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

// Takes the player to what opens with the level that he has reached: his first friend, gifts, missions. Races
// are announced by Promotions.
class UnlockFlow
{
public:
    struct Parties
    {
        SocialLessons& FriendsPage;
        Engine::Stage& Stage;
        MetaNavigationController& Navigation;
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
    Engine::Task<> ExplainMissionsAsync();
    Engine::Task<> IntroduceFirstFriendAsync();
    Engine::Task<> ExplainGiftsAsync();
    Engine::Task<> AwaitReturnAsync();

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
