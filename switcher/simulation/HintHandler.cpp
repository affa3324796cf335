/*
 * Picks which possible moves to show and plays them in a cycle while the board is idle. New
 * matches fill the list and start the wait; once that runs out, Tick takes the next entry, moves
 * and scales its items along the curves of the settings, puts them back and waits again. The
 * items' own positions are overwritten for this, so a hint has to end through ReleaseTargets,
 * which restores them.
 */
#include "switcher/simulation/HintHandler.h"

#include "switcher/board/PossibleMoves.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/TutorialHandler.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr std::size_t maxMoves = 4;

bool CreatesPowerUp(const MatchFound& move)
{
    return HasItemAttribute(move.itemTypeCreated, GridItemType::PowerUp);
}

// Matches before power-ups, and of these only the ones that create a power-up if there are any.
std::vector<MatchFound> ChooseMoves(const std::vector<MatchFound>& found)
{
    std::vector<MatchFound> moves = found;
    std::erase_if(moves, [](const MatchFound& move) { return move.mType == MatchingType::Booster; });
    // With nothing but booster moves the list goes back whole, without the limit of maxMoves.
    if (moves.empty())
        return found;
    if (std::ranges::any_of(moves, CreatesPowerUp))
        std::erase_if(moves, std::not_fn(CreatesPowerUp));
    // Of six matches of which two create a power-up, just these two are left here; of six plain
    // ones, the first four stay.
    if (moves.size() > maxMoves)
        moves.erase(moves.begin() + maxMoves, moves.end());
    return moves;
}

} // namespace

HintHandler::HintHandler(CellGrid& grid, const TutorialHandler& tutorial,
                         const SwitcherSimulationSettings& settings, const GridIdleStateHandler& idleState)
    : _grid(grid)
    , _tutorial(tutorial)
    , _settings(settings)
    , _idleState(idleState)
    , _duration(
          std::max(settings.HintSystemMovementCurve.LastTime(), settings.HintSystemScaleCurve.LastTime()))
{
}

void HintHandler::PredictedMatchesResult(const std::vector<MatchFound>& moves)
{
    // Returns before the clear, so a tutorial step that bars new hints leaves the earlier moves in
    // place.
    if (_tutorial.IsTutorialActive() && !_tutorial.IsProcessAllowedInCurrentStep())
        return;
    _moves.clear();
    if (!HintsEnabled || moves.empty())
        return;
    _moves = ChooseMoves(moves);
    _waitTime = _settings.WaitBeforeHintTime;
}

void HintHandler::StartPowerUpHinting()
{
    _powerUps.clear();
    for (const MatchFound& tap : FindPossibleTaps(_grid))
        _powerUps.push_back(_grid.GetItem(tap.first));
    _isPowerUpHinting = true;
}

void HintHandler::Tick(FixedTime time)
{
    const bool hasHints = _isPowerUpHinting ? !_powerUps.empty() : !_moves.empty();
    if (!hasHints || !_idleState.IsGridIdle())
    {
        if (_index != -1)
            SwapStartedHintReset();
        // Keeps the reset from repeating in each tick without hints, and makes the next hint start
        // at the first entry, as (-1 + 1) % count is 0.
        _index = -1;
        return;
    }
    if (_waitTime <= 0)
    {
        // A _time of 0 means that no hint is under way, so the next one is chosen; later ticks of
        // the same hint only animate.
        if (_time <= 0 && !TryStartHint())
            return SwapStartedHintReset();
        Animate(time);
    }
    _waitTime -= time.FixedDeltaTime;
}

bool HintHandler::TryStartHint()
{
    const std::size_t count = _isPowerUpHinting ? _powerUps.size() : _moves.size();
    _index = static_cast<int>((_index + 1) % count);
    _targetedItems.clear();
    // The second target is null at this point, from the start or since the last release, so only
    // the power-up pulses.
    if (_isPowerUpHinting)
        _targets[0] = {_powerUps[_index], {}, _powerUps[_index]->Position};
    else
    {
        const MatchFound& move = _moves[_index];
        _targets[0] = {_grid.GetItem(move.first), move.MatchDirection(), move.first.ToVector2()};
        _targets[1] = {_grid.GetItem(move.second), move.MatchDirectionInverse(), move.second.ToVector2()};
        if (!_targets[0].Item) // the other cell may be an empty one
            return false;
        for (const GridCoordinate coordinate : move.coordinatesInvolved)
            if (GridItem* item = _grid.GetItem(coordinate))
                _targetedItems.push_back(item);
    }
    _targetedItems.push_back(_targets[0].Item);
    _resetAfterFetch = false;
    return true;
}

void HintHandler::Animate(FixedTime time)
{
    const float offset = _settings.HintSystemMovementCurve.At(_time);
    const float scale = _settings.HintSystemScaleCurve.At(_time);
    for (const Target& target : _targets)
        if (target.Item)
        {
            target.Item->IsHinting = true;
            Move(target, target.Direction * offset);
            target.Item->ViewScale = {scale, scale, 1};
        }
    if (_time < _duration)
    {
        _time += time.FixedDeltaTime;
        return;
    }
    // The tick that reaches the end still reads the curves once, then puts the items back at once.
    ReleaseTargets();
    _waitTime = _settings.WaitBeforeNextHintTime;
}

void HintHandler::SwapStartedHintReset()
{
    ReleaseTargets();
    // Set aside rather than dropped, because ResetHintOnFaultyInput brings them back.
    _movesBeforeReset = std::exchange(_moves, {});
    _wasPowerUpHinting = std::exchange(_isPowerUpHinting, false);
    _waitTime = _settings.WaitBeforeHintTime;
    _index = 0;
}

void HintHandler::ResetHintOnFaultyInput()
{
    _isPowerUpHinting = std::exchange(_wasPowerUpHinting, false);
    _moves = std::exchange(_movesBeforeReset, {});
}

void HintHandler::ReleaseTargets()
{
    for (Target& target : _targets)
        if (target.Item)
        {
            // Move reads target.Item, so the position is restored before the pointer is taken out.
            Move(target, {});
            GridItem* item = std::exchange(target.Item, nullptr);
            item->IsHinting = false;
            item->ViewScale = {1, 1, 1};
        }
    _time = 0;
    _resetAfterFetch = true;
}

void HintHandler::Move(const Target& target, Engine::Vec2f offset)
{
    target.Item->Position = target.RestingPosition + offset;
    _grid.NoteChange(ToGridCoord(target.RestingPosition).X);
}

float HintHandler::CurrentHighlightValue() const
{
    return _settings.HintHighlightMultiplier.At(_time);
}

std::vector<GridItem*> HintHandler::FetchTargetedItems()
{
    return std::exchange(_resetAfterFetch, false) ? std::exchange(_targetedItems, {}) : _targetedItems;
}

} // namespace Vorsk::Switcher
