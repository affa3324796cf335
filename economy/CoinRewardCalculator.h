#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Vorsk::Game
{

// Counts the coins of a won level: a sum for its difficulty, and one for each power-up and each move that is
// left. Once locked in, the total stands, whatever still flies.
class CoinRewardCalculator
{
public:
    static constexpr std::int32_t PetCashReward = 10;

    // The new total. A coin that lands lets its number bounce.
    Engine::Event<std::int32_t> OnRewardChanged;
    Engine::Event<std::int32_t> SetAndBounceCoinNumber;

    // Coins on their way to the counter.
    std::int32_t RewardsInProgress = 0;

    void SetupRewardCalculator(Switcher::LevelDifficulty difficulty);

    std::int32_t CurrentCollected() const { return _currentCollected; }
    std::int32_t GetCurrentReward() const { return _currentCollected; }
    void SetCurrentCollected(std::int32_t collected);

    std::int32_t GetBaseReward(bool zandor) const;
    void CollectBaseReward(bool zandor) { SetCurrentCollected(GetBaseReward(zandor)); }
    // Throws a KeyNotFoundError for what is no power-up.
    std::int32_t GetRewardForType(Switcher::GridItemType itemType) const;
    // Every move that is left becomes a line blast or a bomb.
    static std::vector<Switcher::GridItemType> GameMovesToRewards(std::int32_t numMoves);

    void IncrementCollection();
    void AddItemsToCollected(std::span<const Switcher::GridItemType> items);
    void IncrementAndBounceCoinText(std::int32_t value);
    void LockInReward();

private:
    std::int32_t _baseReward = 0;
    std::int32_t _currentCollected = 0;
    bool _lockedInReward = false;
};

} // namespace Vorsk::Game
