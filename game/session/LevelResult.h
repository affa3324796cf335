#pragma once

#include "economy/GameToWorldContext.h"
#include "engine/base/TaskScope.h"
#include "people/PetCollector.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LevelCoins;
class LifeManager;
class UserStatsManager;
struct WorldToGameContext;

namespace Online
{
class IRPCHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::Switcher
{
class GameRoundStatistics;
}

namespace Vorsk::Game
{

class CoinRewardCalculator;
class GamePluginManager;
class LevelTracking;
class LoadedLevelContainer;
class SwitcherGameController;
struct SessionState;

// What a won level changes for the player: his progress, his streak, his lives, his coins and his pets.
class LevelResult
{
public:
    struct Parties
    {
        const SessionState& Session;
        SwitcherGameController& Board;
        const LoadedLevelContainer& LoadedLevel;
        CoinRewardCalculator& Rewards;
        LevelTracking& Tracking;
        Switcher::GameRoundStatistics& Round;
        const GamePluginManager& Plugins;
        Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        Shared::LevelCoins& Coins;
        Shared::LifeManager& Lives;
        Shared::UserStatsManager& Stats;
        const Shared::IUserProfileManager& Profiles;
        Shared::Online::IRPCHandler& RpcHandler;
        Dorvik::Events::Meta& Meta;
        Shared::PetCollector& Pets;
        const Shared::WorldToGameContext& Context;
        Core::IKeyValueStore& Preferences;
    };

    explicit LevelResult(const Parties& parties);

    // Once the goals are reached, and all of it at once: nobody loses a won level by closing the game.
    void RecordWin();
    // Once the board rests: what it is worth to skip the rest.
    void CountReward();
    // Adds what the end of the level has brought besides. Answers all that the level pays.
    std::int32_t PayOut();
    std::shared_ptr<Shared::GameToWorldContext> MakeContext(std::int32_t coins) const;

    const Shared::PetHomecoming& Homecoming() const { return _homecoming; }
    // A pet level that also feeds the pets at home.
    bool HasUnlockedZandorRewards() const;

private:
    void ReportDuelProgress();
    void ReturnLife();
    // And for each move and power-up that is left.
    void Promise(std::int32_t reward);

    const Parties _with;
    Shared::PetHomecoming _homecoming;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
