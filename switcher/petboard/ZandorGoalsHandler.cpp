#include "switcher/petboard/ZandorGoalsHandler.h"

#include "engine/base/FrameClock.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/SwitcherMoves.h"

#include <algorithm>
#include <initializer_list>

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
    PlayerPetManager& pet = _petBoard.GetPlayerPetManager();
    _connections.push_back(pet.OnGoalReached.Connect([this] { _tasks.Start(WinAsync()); }));
    const auto checkLoss = [this] { CheckLoss(); };
    const std::initializer_list<const Engine::Event<>*> signals = {
        &pet.OnPetIdle, &_petBoard.GetProjectileManager().OnIdle, &idleState.GridIdle(),
        &_petBoard.PetMarkedForActivationChanged};
    for (const Engine::Event<>* signal : signals)
        _connections.push_back(signal->Connect(checkLoss));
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
    const auto mayStillAct = [](const ZandorItem* item)
    { return item->IsStateSet(PetItemState::MarkedForActivation); };
    if (_gameLostToggle || !_petBoard.GetProjectileManager().IsIdle() || _moves.HasMovesLeft() ||
        IsLevelCompleted() || _petBoard.GetPlayerPetManager().CanPetMove() || !_idleState->IsGridIdle())
        return;
    if (std::ranges::any_of(_petBoard.GetPetItemManager().ItemCache().GetItems(), mayStillAct))
    {
        _petBoard.GetPetInputHandler().OnLastMoveOver();
        return;
    }
    ToggleGameLost();
    LevelFailed.Raise();
}

} // namespace Vorsk::Switcher
