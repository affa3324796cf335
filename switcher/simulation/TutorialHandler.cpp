/*
 * Keeps a place in a copied list of tutorial steps and a count of moves, and judges inputs and
 * resting boards by them. A step is due only while its OnMove equals the count. OnGridIdle then
 * has it shown, or passes over it when FindMove finds nothing to do. A move made on an OnMatch
 * step, an eaten input or a cleared booster step leads on to the next.
 */
#include "switcher/simulation/TutorialHandler.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/IPetBoard.h"
#include "switcher/simulation/UserInput.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace Vorsk::Switcher
{

TutorialHandler::TutorialHandler(const TutorialConfig& config, const CellGrid& grid,
                                 const IGoalsHandler& goals, GridIdleStateHandler& idleState,
                                 const IPetBoard* petBoard)
    : _config(config)
    , _grid(grid)
    , _goals(goals)
    , _idleState(idleState)
    , _petBoard(petBoard)
{
    if (!petBoard)
        return;
    // Half a turn measures each tile from the far corner: on a 9 by 9 grid the corner is (8, 8)
    // and tile (2, 3) becomes (6, 5).
    const GridCoordinate corner(grid.Width() - 1, grid.Height() - 1);
    for (TutorialStep& step : _config.TutorialSteps)
        for (auto* tiles : {&step.MatchingTiles, &step.HighlightedTiles})
            for (GridCoordinate& tile : *tiles)
                tile = corner - tile;
}

bool TutorialHandler::IsInputValid(const UserInputData& input) const
{
    if (!IsTutorialActive() || !IsStepDue() || ShouldEatInput())
        return true;
    const TutorialStep& step = CurrentTutorialStep();
    const auto matches = [&step](GridCoordinate cell)
    { return std::ranges::find(step.MatchingTiles, cell) != step.MatchingTiles.end(); };
    const bool isTap = input.Type == UserInputType::Tap;
    const bool first = matches(input.First);
    const bool second = matches(input.Second);
    switch (step.ForcedMatchType)
    {
    case TutorialMatchType::Match:
        return !isTap && first && second;
    case TutorialMatchType::Tap:
        return isTap && first;
    case TutorialMatchType::Any:
        // A tap leaves Second at its default, so only a swipe is tested for it.
        return first && (isTap || second);
    }
    return false;
}

bool TutorialHandler::IsCorrectBoosterStepActive(int booster) const
{
    constexpr TutorialHighlightType presents[] = {
        TutorialHighlightType::UIInGameBooster1Unlock, TutorialHighlightType::UIInGameBooster2Unlock,
        TutorialHighlightType::UIInGameBooster3Unlock, TutorialHighlightType::UIInGameBooster4Unlock};
    // Consumable 10 is index 0 and 13 is index 3; other numbers are refused before the table is
    // read.
    const int index = booster - 10;
    return index >= 0 && index < std::ssize(presents) &&
           CurrentTutorialStep().HighlightType == presents[index];
}

void TutorialHandler::MovesCounterChanged()
{
    if (!IsTutorialActive())
        return;
    // Read before the count goes up: a step with OnMove 2 is due after two moves, and the third
    // one ends it.
    const bool wasDue = IsStepDue();
    ++_movesMade;
    if (!wasDue)
        return;
    if (CurrentTutorialStep().HideType == TutorialHideType::OnMatch)
        ++_currentStep;
    OnMoveCommitted.Raise();
}

void TutorialHandler::DiscardEatEvent(bool skipIdle)
{
    Advance(OnDiscardEaten, skipIdle);
}

void TutorialHandler::InGameBoosterStepClear(bool skipIdle)
{
    Advance(OnBoosterClearStep, skipIdle);
}

void TutorialHandler::Advance(Engine::Event<>& reason, bool skipIdle)
{
    // Goes first, so that listeners already see the next step.
    ++_currentStep;
    reason.Raise();
    if (IsTutorialActive() && IsStepDue())
        OnSetupNextStep.Raise();
    if (!skipIdle)
        _idleState.SetStateChanged();
}

void TutorialHandler::OnGridIdle()
{
    if (SkipNextIdle)
    {
        SkipNextIdle = false;
        return;
    }
    if (!IsTutorialActive() || _goals.GetActiveCollectionGoals() > 0)
        return;
    // Without a pet board the call itself is taken as the sign of rest.
    const bool isAtRest = !_petBoard || (_idleState.IsGridIdle() && _petBoard->IsIdleIgnorePending());
    if (!isAtRest || !IsStepDue())
        return;
    if (FindMove())
        OnSetupNextStep.Raise();
    else
        DiscardEatEvent(false);
}

bool TutorialHandler::FindMove()
{
    TutorialStep& step = _config.TutorialSteps[_currentStep];
    std::vector<GridCoordinate>& tiles = step.MatchingTiles;
    if (step.HideType != TutorialHideType::OnMatch || step.ForcedMatchType == TutorialMatchType::Any ||
        tiles.empty())
        return true;
    const auto isShown = [&tiles](GridCoordinate cell)
    { return std::ranges::find(tiles, cell) != tiles.end(); };
    if (step.ForcedMatchType == TutorialMatchType::Match)
        return std::ranges::any_of(FindPossibleSwaps(_grid), [&](const MatchFound& swap)
                                   { return isShown(swap.first) && isShown(swap.second); });
    const std::vector<MatchFound> taps = FindPossibleTaps(_grid);
    if (taps.empty())
        return false;
    // Steps across plus steps down: from (4, 4) a tap at (5, 6) is 3 away and one at (2, 4) only
    // 2, so the second wins; on a tie the first found does.
    const auto distance = [shown = tiles.front()](const MatchFound& tap)
    { return std::abs(tap.first.X - shown.X) + std::abs(tap.first.Y - shown.Y); };
    // Changes the step itself, so that IsInputValid then accepts a tap at just this cell.
    tiles = {std::ranges::min_element(taps, {}, distance)->first};
    return true;
}

} // namespace Vorsk::Switcher
