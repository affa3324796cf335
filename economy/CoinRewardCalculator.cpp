/*
 * Adds up a level's coins and raises an event with each new total. SetupRewardCalculator comes
 * first, as the base reward is 0 until then. The three adding methods work until LockInReward,
 * which takes in the coins still under way and turns later additions into nothing;
 * SetCurrentCollected itself doesn't heed the lock.
 */
#include "economy/CoinRewardCalculator.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace Vorsk::Game
{

using Switcher::GridItemType;
using Switcher::LevelDifficulty;

namespace
{

bool IsRewarded(GridItemType type)
{
    switch (type)
    {
    case GridItemType::Missile:
    case GridItemType::LineblastVertical:
    case GridItemType::LineblastHorizontal:
    case GridItemType::Bomb:
    case GridItemType::Colorbomb:
        return true;
    default:
        return false;
    }
}

} // namespace

void CoinRewardCalculator::SetupRewardCalculator(LevelDifficulty difficulty)
{
    switch (difficulty)
    {
    case LevelDifficulty::Normal:
        _baseReward = 20;
        return;
    case LevelDifficulty::Hard:
        _baseReward = 30;
        return;
    case LevelDifficulty::SuperHard:
        _baseReward = 60;
        return;
    }
    // Only a value without a case above gets here.
    throw Engine::KeyNotFoundError("There is no such difficulty");
}

void CoinRewardCalculator::SetCurrentCollected(std::int32_t collected)
{
    _currentCollected = collected;
    OnRewardChanged.Raise(collected);
}

std::int32_t CoinRewardCalculator::GetBaseReward(bool zandor) const
{
    // Answers a total, not the base alone: with 5 collected, a hard level gives 35, and zandor
    // gives 15.
    return _currentCollected + (zandor ? PetCashReward : _baseReward);
}

std::int32_t CoinRewardCalculator::GetRewardForType(GridItemType itemType) const
{
    if (!IsRewarded(itemType))
        throw Engine::KeyNotFoundError("Only power-ups are worth coins");
    return 1;
}

std::vector<GridItemType> CoinRewardCalculator::GameMovesToRewards(std::int32_t numMoves)
{
    std::vector<GridItemType> items;
    // Three moves become a line blast, a bomb and a line blast; zero or fewer give an empty list.
    for (std::int32_t move = 0; move < numMoves; ++move)
        items.push_back(move % 2 == 0 ? GridItemType::LineblastVertical : GridItemType::Bomb);
    return items;
}

void CoinRewardCalculator::IncrementCollection()
{
    if (!_lockedInReward)
        SetCurrentCollected(_currentCollected + 1);
}

void CoinRewardCalculator::AddItemsToCollected(std::span<const GridItemType> items)
{
    // Items that are no power-ups are skipped, and the whole batch raises one event.
    if (!_lockedInReward)
        SetCurrentCollected(_currentCollected +
                            static_cast<std::int32_t>(std::ranges::count_if(items, IsRewarded)));
}

void CoinRewardCalculator::IncrementAndBounceCoinText(std::int32_t value)
{
    if (_lockedInReward)
        return;
    // Set directly, so that only the bounce event is raised and not OnRewardChanged as well.
    _currentCollected += value;
    SetAndBounceCoinNumber.Raise(_currentCollected);
}

void CoinRewardCalculator::LockInReward()
{
    _lockedInReward = true;
    // With 7 collected and 3 under way the total becomes 10. Those 3 add nothing when they land,
    // because the lock is already set.
    SetCurrentCollected(_currentCollected + RewardsInProgress);
    RewardsInProgress = 0;
}

} // namespace Vorsk::Game
