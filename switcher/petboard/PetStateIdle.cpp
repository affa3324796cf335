/*
 * Shows the resting pet, tells the manager when it rests in the goal, and elsewhere lets the cell
 * react before it looks whether the pet can walk on. That last look is kept in a flag, so that
 * Tick can report idleness if the way closes again first.
 */
#include "switcher/petboard/PetStateIdle.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <utility>

namespace Vorsk::Switcher
{

Engine::Task<> PetStateIdle::OnEnter(std::optional<StuckTrigger>)
{
    Pet.SetVisualState.Raise(PetVisualStates::Idle, -1);
    const GridCoordinate cell = Pet.GetCoordinate();
    if (cell == ZandorSimulationSettings::GetGoalPosition(Pet.ModeType))
    {
        Pet.SetVisualState.Raise(PetVisualStates::Celebrate, -1);
        Manager.GoalReached();
        co_return;
    }
    if (!co_await Context.GetPetGrid().Get(cell)->NotifyCell(Pet, cell, true, Context))
        Manager.OnPetIdle.Raise();
    _isAboutToMove = Manager.EvaluateStartMoveCondition();
}

void PetStateIdle::Tick()
{
    // The exchange clears the flag, so a way that closes raises OnPetIdle once and not on each
    // tick.
    if (Manager.EvaluateStartMoveCondition())
        Manager.TriggerPet(PetStateTrigger::Unblocked);
    else if (std::exchange(_isAboutToMove, false))
        Manager.OnPetIdle.Raise();
}

} // namespace Vorsk::Switcher
