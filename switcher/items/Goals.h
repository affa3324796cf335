#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItemType.h"

#include <vector>

namespace Vorsk::Switcher
{

class GridIdleStateHandler;

// One collection target of a level: so many items of a type and colour.
struct Goal
{
    Goal(GridItemType type, GridColor color, int amount, GridItemConfig look = GridItemConfig::Default)
        : Type(type)
        , Color(color)
        , Amount(amount)
        , TargetAmount(amount)
        , Look(look)
    {
    }

    bool IsCompleted() const { return Amount < 1; }

    GridItemType Type;
    GridColor Color;
    int Amount; // still missing
    int TargetAmount;
    GridItemConfig Look; // how most of it lies on the board at first
};

// Decides when a level is won or lost.
class IGoalsHandler
{
public:
    virtual ~IGoalsHandler() = default;

    virtual void SetupListeners(GridIdleStateHandler& idleState) = 0;
    virtual bool IsLevelCompleted() const = 0;
    virtual void CompleteLevel() = 0;
    virtual float CompletionProgress() const = 0;
    virtual int RemainingGoals() const = 0;
    // Collected items that still fly to the goal display.
    virtual int GetActiveCollectionGoals() const = 0;
    virtual void TryDecrementGoal(GridItemType type, GridColor color) = 0;
    // An item left the board.
    virtual void Decrement(GridItemType type, GridColor color) = 0;

    // What only a level with collection goals has.
    virtual std::vector<Goal> GetCurrentGoalItems() const { return {}; }
    virtual int GetMusicBoxGoalAmount() const { return 0; }
    // The type of every collected item that still flies to the goal display.
    virtual std::vector<GridItemType> GetActiveGoalTypes() const { return {}; }

    Engine::Event<GridItemType, GridColor, int> GoalCountChanged; // with what is still missing
    Engine::Event<> LevelCompleted;
    Engine::Event<> LevelFailed;
    Engine::Event<> GoalAchieved;
};

// For play without an end: there is nothing to reach. Nothing in the game uses this.
class NoOpSwitcherGoals final : public IGoalsHandler
{
public:
    void SetupListeners(GridIdleStateHandler&) override {}
    bool IsLevelCompleted() const override { return false; }
    void CompleteLevel() override {}
    float CompletionProgress() const override { return 0; }
    int RemainingGoals() const override { return 0; }
    int GetActiveCollectionGoals() const override { return 0; }
    void TryDecrementGoal(GridItemType, GridColor) override {}
    void Decrement(GridItemType, GridColor) override {}
};

} // namespace Vorsk::Switcher
