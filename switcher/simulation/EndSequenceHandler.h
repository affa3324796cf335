#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <vector>

namespace Vorsk::Switcher
{

class SwitcherSimulation;

// Plays the end of a won level: the game celebrates, the moves that are left turn into power-ups, and all
// power-ups go off until none is left. The player may skip it once the celebration allows that.
class EndSequenceHandler
{
public:
    explicit EndSequenceHandler(SwitcherSimulation& simulation)
        : _simulation(simulation)
    {
    }

    // All goals are reached.
    Engine::Task<> CompleteLevel();
    // The pet board stands still from here on.
    bool IsLevelCompleting() const { return _isLevelCompleting; }

    bool AllowSkip = false;
    // From the start on, when there is something to play out; only a skip ends it.
    bool IsRunning() const { return _isRunning; }
    // The moves are being used up: they may reach 0 also where a player cannot lose.
    bool SkipMoveOverride() const { return _skipMoveOverride; }

    // The power-ups that moves are turning into.
    const std::vector<GridItemType>& Arriving() const { return _arriving; }
    // Those, and the ones on the board, in its order.
    std::vector<GridItemType> GetAllBoostersLeft() const;

private:
    Engine::Task<> StartEndSequence();
    Engine::Task<> WaitForGame();
    void ReportCompleted();
    Engine::Task<> SpawnBoostersBasedOnMoves(int moves);
    Engine::Task<> SpawnMoveBooster(GridCoordinate coordinate, GridItemType type);
    void GridIdleStateEnter();
    void InputWasClicked();

    SwitcherSimulation& _simulation;
    bool _isLevelCompleting = false;
    bool _isReported = false;
    bool _isRunning = false;
    bool _skipMoveOverride = false;
    bool _wasClicked = false;
    std::vector<GridItemType> _arriving;
    Engine::Connection _globalInput;
    Engine::Connection _gridIdle;
};

} // namespace Vorsk::Switcher
