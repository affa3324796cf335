#pragma once

#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "engine/base/TaskScope.h"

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
class DuelEventManager;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LevelContests;
class LifeManager;
class UserStatsManager;
struct WorldToGameContext;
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
        CoinRewardCalculator& CoinReward;
        LevelTracking& Tracking;
        Switcher::GameRoundStatistics& Round;
        const GamePluginManager& Plugins;
        Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ICurrencyInventory& Inventory;
        Shared::LifeManager& Lives;
        Shared::UserStatsManager& Stats;
        const Shared::IUserProfileManager& Profiles;
        Dorvik::Events::Meta& Meta;
        Shared::DuelEventManager& Duels;
        Shared::LevelContests& Contests;
        Shared::IMutableStorage<Shared::GameToWorldContext>& Won;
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
    // All that it has brought, which home will book.
    const Shared::GameToWorldContext& Won() const { return _with.Won.Data(); }

    // A pet level that also feeds the pets at home.
    bool HasUnlockedZandorRewards() const;

private:
    void ReportDuelProgress();
    void ReturnLife();
    Shared::GameToWorldContext MakeRecord() const;
    // And for each move and power-up that is left.
    void Promise(std::int32_t reward);
    // Never less than before. Answers how many.
    std::int32_t Record(std::int32_t coins);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game
