/*
 * Books what the player stakes on a level and gives it back if asked. TakeLife opens a fresh
 * record, TakeBooster adds to it, and OnLevelShown marks it, after which ReturnUnplayed leaves it
 * alone. The steps save the record as they go, and the constructor loads it, so stakes outlive a
 * closed game.
 */
#include "levels/start/PlayersStakes.h"

#include "analytics/events/Meta.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "levels/GameLostFlag.h"
#include "levels/ILevelProgressionManager.h"

#include <utility>

namespace Vorsk::Shared
{

PlayersStakes::PlayersStakes(LifeManager& lives, ICurrencyInventory& inventory,
                             ILevelProgressionManager& progression, IMutableStorage<LevelStakes>& record,
                             Core::IKeyValueStore& preferences, Dorvik::Events::Meta& tracking)
    : _lives(lives)
    , _inventory(inventory)
    , _progression(progression)
    , _record(record)
    , _preferences(preferences)
    , _tracking(tracking)
{
    LoadOrReset(_record);
}

void PlayersStakes::TakeLife()
{
    const int lives = _lives.Life();
    _lives.TakeLife();
    // Replaces the whole record, boosters included, so TakeLife must come before TakeBooster.
    // Going from 5 lives to 4 records 1; an unchanged count records 0, and Return then adds no
    // life.
    _record.Data() = {.Lives = lives - _lives.Life(),
                      .Streak = _progression.LevelStreak(),
                      .Attempt = _progression.CurrentLevelAttempt(),
                      .IsLevelShown = false};
    _record.Save();
    _tracking.LivesChanged(_lives.Life(), -1, "level_start");
}

bool PlayersStakes::TakeBooster(Consumable booster)
{
    if (!_inventory.Withdraw(booster, 1, "consume_pregamebooster"))
        return false;
    _record.Data().Boosters.push_back(booster);
    _record.Save();
    return true;
}

void PlayersStakes::OnLevelShown()
{
    _record.Data().IsLevelShown = true;
    _record.Save();
}

void PlayersStakes::Return()
{
    // Emptied and saved before anything is given back, so a second call finds no lives or boosters
    // to return.
    const LevelStakes stakes = std::exchange(_record.Data(), {});
    _record.Save();
    EventManagerUtil::ClearGameLostFlag(_preferences); // nor does it cost him a race
    if (stakes.Lives > 0)
    {
        _lives.SetLife(_lives.Life() + stakes.Lives);
        _tracking.LivesChanged(_lives.Life(), stakes.Lives, "return_life");
    }
    for (const Consumable booster : stakes.Boosters)
        _inventory.Deposit(booster, 1, "return_pregamebooster");
    // Raises the streak but never lowers it: 3 staked against 0 now gives 3.
    if (stakes.Streak > _progression.LevelStreak())
        _progression.SetLevelStreak(stakes.Streak);
    if (stakes.Attempt) // none when somebody else has signed in
        _progression.SetCurrentLevelAttempt(*stakes.Attempt);
}

void PlayersStakes::ReturnUnplayed()
{
    if (!_record.Data().IsLevelShown)
        Return();
}

} // namespace Vorsk::Shared
