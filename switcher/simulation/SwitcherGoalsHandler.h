#pragma once

#include "engine/base/OrderedMap.h"
#include "switcher/items/Goals.h"

#include <vector>

namespace Vorsk::Switcher
{

class SwitcherMoves;

// The goals of a match-3 level: won when all are collected, lost when the moves run out first. Both are
// decided when the board settles.
class SwitcherGoalsHandler final : public IGoalsHandler
{
public:
    // Of two goals for the same type and colour the later one counts.
    SwitcherGoalsHandler(const std::vector<Goal>& goals, const SwitcherMoves& moves);

    void SetupListeners(GridIdleStateHandler& idleState) override;
    bool IsLevelCompleted() const override { return _goalsLeft <= 0; }
    void CompleteLevel() override;
    float CompletionProgress() const override;
    int RemainingGoals() const override;
    int GetActiveCollectionGoals() const override { return static_cast<int>(_activeGoalTypes.size()); }
    void TryDecrementGoal(GridItemType type, GridColor color) override;
    void Decrement(GridItemType type, GridColor color) override;
    std::vector<Goal> GetCurrentGoalItems() const override;
    int GetMusicBoxGoalAmount() const override;
    std::vector<GridItemType> GetActiveGoalTypes() const override { return _activeGoalTypes; }

    // A collected item flies to the goal display, and counts when it lands.
    void StartCollection(GridItemType type);
    void FinishCollection(GridItemType type);

    Engine::Event<> AllGoalsCompleted;

private:
    bool TryCount(GridItemType type, GridColor color);
    void Count(Goal& goal);
    void OnGridIdle();

    Engine::OrderedMap<GridItemTypeColor, Goal> _goals;
    int _goalsLeft;
    bool _isWon = false;
    std::vector<GridItemType> _activeGoalTypes;
    const SwitcherMoves& _moves;
    GridIdleStateHandler* _idleState = nullptr;
    Engine::Connection _gridIdle;
};

} // namespace Vorsk::Switcher
