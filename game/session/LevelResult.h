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
    LevelResult(const SessionState& session, SwitcherGameController& board,
                const LoadedLevelContainer& loadedLevel, CoinRewardCalculator& rewards,
                LevelTracking& tracking, Switcher::GameRoundStatistics& round,
                const GamePluginManager& plugins, Shared::ILevelProgressionManager& progression,
                const Shared::IFeatureUnlockManager& features, Shared::LevelCoins& coins,
                Shared::LifeManager& lives, Shared::UserStatsManager& stats,
                const Shared::IUserProfileManager& profiles, Shared::Online::IRPCHandler& rpcHandler,
                Dorvik::Events::Meta& meta, Shared::PetCollector& pets,
                const Shared::WorldToGameContext& context, Core::IKeyValueStore& preferences);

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

    const SessionState& _session;
    SwitcherGameController& _board;
    const LoadedLevelContainer& _loadedLevel;
    CoinRewardCalculator& _rewards;
    LevelTracking& _tracking;
    Switcher::GameRoundStatistics& _round;
    const GamePluginManager& _plugins;
    Shared::ILevelProgressionManager& _progression;
    const Shared::IFeatureUnlockManager& _features;
    Shared::LevelCoins& _coins;
    Shared::LifeManager& _lives;
    Shared::UserStatsManager& _stats;
    const Shared::IUserProfileManager& _profiles;
    Shared::Online::IRPCHandler& _rpcHandler;
    Dorvik::Events::Meta& _meta;
    Shared::PetCollector& _pets;
    const Shared::WorldToGameContext& _context;
    Core::IKeyValueStore& _preferences;
    Shared::PetHomecoming _homecoming;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
