/*
 * Counts what is collected against the goals of a level and decides, when the board is idle,
 * whether the level is won or lost. All counting ends in Count, which lowers a goal and announces
 * it. Items flying to the goal display are listed in _activeGoalTypes from StartCollection to
 * FinishCollection and are counted when they land. Idle boards are heard of only after
 * SetupListeners.
 */
#include "switcher/simulation/SwitcherGoalsHandler.h"

#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/SwitcherMoves.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

SwitcherGoalsHandler::SwitcherGoalsHandler(const std::vector<Goal>& goals, const SwitcherMoves& moves)
    : _moves(moves)
{
    // A later goal of the same type and colour replaces the earlier one, so _goalsLeft is taken
    // from the map and not from the list.
    for (const Goal& goal : goals)
        _goals.insert_or_assign({goal.Type, goal.Color}, goal);
    _goalsLeft = static_cast<int>(_goals.size());
}

void SwitcherGoalsHandler::SetupListeners(GridIdleStateHandler& idleState)
{
    _idleState = &idleState;
    _gridIdle = idleState.GridIdle().Connect([this] { OnGridIdle(); });
}

void SwitcherGoalsHandler::OnGridIdle()
{
    // A loss waits for what still flies to the goal display, since its landing may win the level.
    if (!_moves.HasMovesLeft() && !IsLevelCompleted() && _activeGoalTypes.empty())
        LevelFailed.Raise();
    else if (IsLevelCompleted() && !std::exchange(_isWon, true)) // what lands meanwhile brings us back here
        LevelCompleted.Raise();
}

bool SwitcherGoalsHandler::TryCount(GridItemType type, GridColor color)
{
    // Boxes of any colour share one goal: a coloured box counts for the key {Box, AllColors}.
    const bool anyColor = type == GridItemType::Box && color != GridColor::None;
    const auto found = _goals.find({type, anyColor ? GridColor::AllColors : color});
    if (found == _goals.end())
        return false;
    Count(found->second);
    return true;
}

void SwitcherGoalsHandler::Count(Goal& goal)
{
    if (goal.IsCompleted())
        return;
    // A goal of 2 is announced with 1 and then with 0. Only the step to 0 lowers _goalsLeft, and
    // further items are ignored above.
    --goal.Amount;
    GoalCountChanged.Raise(goal.Type, goal.Color, goal.Amount);
    if (goal.IsCompleted() && --_goalsLeft <= 0)
        AllGoalsCompleted.Raise();
}

void SwitcherGoalsHandler::Decrement(GridItemType type, GridColor color)
{
    // TryCount is also true for a goal that was already complete, so items landing after the win
    // get past this line too.
    if (!TryCount(type, color) || !IsLevelCompleted())
        return;
    GoalAchieved.Raise();
    if (_idleState && _idleState->IsGridIdle())
        OnGridIdle();
}

void SwitcherGoalsHandler::TryDecrementGoal(GridItemType type, GridColor color)
{
    if (!IsLevelCompleted())
        TryCount(type, color);
}

void SwitcherGoalsHandler::CompleteLevel()
{
    for (auto& [key, goal] : _goals)
        while (!goal.IsCompleted())
            Count(goal);
}

float SwitcherGoalsHandler::CompletionProgress() const
{
    int target = 0;
    for (const auto& [key, goal] : _goals)
        target += goal.TargetAmount;
    // With targets of 10 and 5 and 3 items still to collect, this is 1 - 3 / 15 = 0.8. Without
    // goals it is 0, which avoids a division by zero.
    return target == 0 ? 0 : 1 - static_cast<float>(RemainingGoals()) / static_cast<float>(target);
}

int SwitcherGoalsHandler::RemainingGoals() const
{
    int remaining = 0;
    for (const auto& [key, goal] : _goals)
        remaining += goal.Amount;
    return remaining;
}

std::vector<Goal> SwitcherGoalsHandler::GetCurrentGoalItems() const
{
    std::vector<Goal> goals;
    for (const auto& [key, goal] : _goals)
        goals.push_back(goal);
    return goals;
}

int SwitcherGoalsHandler::GetMusicBoxGoalAmount() const
{
    const auto isMusicBox = [](const auto& entry) { return entry.second.Type == GridItemType::MusicBox; };
    const auto goal = std::find_if(_goals.begin(), _goals.end(), isMusicBox);
    if (goal == _goals.end() || goal->second.Amount == 0)
        return 0;
    // Boxes in flight are taken off in advance: 4 to collect and 1 flying give 3.
    return goal->second.Amount -
           static_cast<int>(std::ranges::count(_activeGoalTypes, GridItemType::MusicBox));
}

void SwitcherGoalsHandler::StartCollection(GridItemType type)
{
    _activeGoalTypes.push_back(type);
}

void SwitcherGoalsHandler::FinishCollection(GridItemType type)
{
    // Removes one flight, not all of this type. It goes before the count, so that a listener to
    // GoalCountChanged who asks for the music boxes does not have the landed one taken off twice.
    const auto flight = std::ranges::find(_activeGoalTypes, type);
    if (flight != _activeGoalTypes.end())
        _activeGoalTypes.erase(flight);
    Decrement(type, GridColor::None);
    // A loss that OnGridIdle held back for the flights needs another idle report to be raised.
    if (_activeGoalTypes.empty() && _idleState)
        _idleState->SetStateChanged();
}

} // namespace Vorsk::Switcher
