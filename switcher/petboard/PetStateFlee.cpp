/*
 * Runs the pet along its flee direction to the first free cell. Entry picks the target and starts
 * the glide, Tick moves the pet and looks at the target again on arrival, and OnExit sets the pet
 * down on a whole cell.
 */
#include "switcher/petboard/PetStateFlee.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

namespace Vorsk::Switcher
{

Engine::Task<> PetStateFlee::OnEnter(std::optional<StuckTrigger>)
{
    InitialiseFlee();
    co_return;
}

void PetStateFlee::InitialiseFlee()
{
    Start(FindTarget());
    Pet.SetVisualState.Raise(PetVisualStates::Flee, -1);
}

// The pet stays where it is when it has nowhere to go, and on the first and last column.
GridCoordinate PetStateFlee::FindTarget() const
{
    const GridCoordinate start = Pet.GetCoordinate();
    const bool isAtEnd = start.X == 0 || start.X == PetGrid::MaxWidth - 1;
    const PetGrid& grid = Context.GetPetGrid();
    // The search begins with the pet's own cell. When that one is free the target is the start
    // itself, and the first tick already triggers Complete. Running off the grid gives the start
    // as well.
    for (GridCoordinate place = start; !isAtEnd && grid.Get(place); place = place + Pet.GetFleeDirection())
    {
        const PetCell& cell = *grid.Get(place);
        if (!IsPathBlocked(cell) && !cell.IsStateSet(PetCellState::ToBeOccupied) &&
            !cell.DoesAboveItemsBlockMovement())
            return place;
    }
    return start;
}

void PetStateFlee::Tick()
{
    // OnExit sets this and may then wait a tick for the view. Another glide in that time would
    // move the pet off the cell it was set on.
    if (_moveDone)
        return;
    Glide(Context.GetSettings().PlayerPetSettings.FleeMoveData);
    if (IsOnTheWay(Pet.GetFleeDirection().X))
        return;
    // Something may have come down there in the meantime.
    if (_targetPosition != _originalPosition && IsPathBlocked(*Context.GetPetGrid().Get(_targetPosition)))
        InitialiseFlee();
    else
        Manager.TriggerPet(PetStateTrigger::Complete);
}

Engine::Task<> PetStateFlee::OnExit(std::optional<StuckTrigger>)
{
    return StandInCellAsync(Pet.GetFleeDirection().X);
}

} // namespace Vorsk::Switcher
