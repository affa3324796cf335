#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "world/screens/LatePage.h"

#include <cstddef>
#include <vector>

namespace Vorsk::Shared
{
class CollectionManager;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class WorldMissionManager;
class WorldMissionView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaTopAreaController;
class NavBarView;
class WorldEffectSequencer;
class WorldRewardDelivery;

// The missions' page: fills it, and hands out what the player claims.
class WorldMissionController
{
public:
    struct Parties
    {
        Shared::WorldMissionManager& Missions;
        Shared::WorldMissionView& View;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        Shared::ICurrencyInventory& Inventory;
        Shared::CollectionManager& Collection;
        WorldRewardDelivery& RewardDelivery;
        WorldEffectSequencer& Effects;
        const NavBarView& NavBar;
        MetaTopAreaController& TopArea;
    };

    explicit WorldMissionController(const Parties& parties)
        : _with(parties)
        , _page(parties.Features, parties.Progression, Shared::FeatureId::DailyMissions)
    {
    }

    // Once, when the won level has been counted.
    void Start();
    // Whenever the player comes to the page.
    void SetupMissions();
    // Ends when the player has read it.
    Engine::Task<> ExplainAsync();

private:
    void OpenPage();
    // Those that can be claimed. They are paid at once, with the week's points and chests.
    void Claim(const std::vector<std::size_t>& missions);
    Engine::Task<> ShowClaimAsync(std::vector<std::size_t> missions, bool bringsChest);
    Engine::Task<> ShowMissionAsync(std::size_t index, bool isOneOfSeveral);

    const Parties _with;
    LatePage _page;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
