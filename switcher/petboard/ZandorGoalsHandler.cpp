/*
 * Decides when a level with a pet board is won or lost. A win starts with OnGoalReached and waits
 * in WinAsync until projectiles and grid have settled, while a loss is looked for whenever either
 * board comes to rest, since either may be the last. SetupListeners has to run first, because it
 * stores the idle state that both paths read.
 */
#include "switcher/petboard/ZandorGoalsHandler.h"

#include "engine/base/FrameClock.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/SwitcherMoves.h"

namespace Vorsk::Switcher
{

ZandorGoalsHandler::ZandorGoalsHandler(ZandorSimulation& petBoard, const SwitcherMoves& moves,
                                       Engine::FrameClock& clock)
    : _petBoard(petBoard)
    , _moves(moves)
    , _clock(clock)
{
}

void ZandorGoalsHandler::SetupListeners(GridIdleStateHandler& idleState)
{
    _idleState = &idleState;
    _connections.push_back(
        _petBoard.GetPlayerPetManager().OnGoalReached.Connect([this] { _tasks.Start(WinAsync()); }));
    _connections.push_back(_petBoard.OnIdle.Connect([this] { CheckLoss(); }));
    _connections.push_back(idleState.GridIdle().Connect(
        [this]
        {
            // Told before the loss check: if this sets the pet board going again, CheckLoss finds
            // it busy and holds back.
            if (!_moves.HasMovesLeft())
                _petBoard.GetPetInputHandler().OnLastMoveOver();
            CheckLoss();
        }));
}

bool ZandorGoalsHandler::IsLevelCompleted() const
{
    return _petBoard.GetPlayerPetManager().PetInGoal;
}

void ZandorGoalsHandler::CompleteLevel()
{
    _petBoard.GetPlayerPetManager().GoalReached();
}

Engine::Task<> ZandorGoalsHandler::WinAsync()
{
    const auto hasSettled = [this]
    { return _petBoard.GetProjectileManager().IsIdle() && _idleState->IsGridIdle(); };
    co_await _clock.WaitUntilAsync(hasSettled);
    LevelCompleted.Raise();
}

void ZandorGoalsHandler::CheckLoss()
{
    if (_gameLostToggle || _moves.HasMovesLeft() || IsLevelCompleted() || !_petBoard.IsIdle() ||
        !_idleState->IsGridIdle())
        return;
    // Set before the event, so a CheckLoss that a listener sets off stops at the toggle.
    ToggleGameLost();
    LevelFailed.Raise();
}

} // namespace Vorsk::Switcher
