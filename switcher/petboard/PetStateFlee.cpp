#include "switcher/petboard/PetStateFlee.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>

namespace Vorsk::Switcher
{

Engine::Task<> PetStateFlee::OnEnter(std::optional<StuckTrigger>)
{
    InitialiseFlee();
    co_return;
}

void PetStateFlee::InitialiseFlee()
{
    _timeElapsed = 0;
    _moveDone = false;
    _originalPosition = Pet.GetCoordinate();
    _targetPosition = FindTarget();
    Pet.SetVisualState.Raise(PetVisualStates::Flee, -1);
}

// The pet stays where it is when it has nowhere to go, and on the first and last column.
GridCoordinate PetStateFlee::FindTarget() const
{
    const bool isAtEnd = _originalPosition.X == 0 || _originalPosition.X == PetGrid::MaxWidth - 1;
    const PetGrid& grid = Context.GetPetGrid();
    for (GridCoordinate place = _originalPosition; !isAtEnd && grid.Get(place);
         place = place + Pet.GetFleeDirection())
    {
        const PetCell& cell = *grid.Get(place);
        if (!IsPathBlocked(cell) && !cell.IsStateSet(PetCellState::ToBeOccupied) &&
            !cell.DoesAboveItemsBlockMovement())
            return place;
    }
    return _originalPosition;
}

void PetStateFlee::Tick()
{
    if (_moveDone)
        return;
    const ZandorSimulationSettings& settings = Context.GetSettings();
    const PetCellMoveData& move = settings.PlayerPetSettings.FleeMoveData;
    _timeElapsed += settings.FixedDeltaTime;
    const float part = std::clamp(move.movementCurve.At(_timeElapsed / move.moveDuration), 0.0f, 1.0f);
    const Engine::Vec2f start = _originalPosition.ToVector2();
    const Engine::Vec2f target = _targetPosition.ToVector2();
    Pet.PreviousPosition = Pet.Position;
    Pet.Position = start + (target - start) * part;

    if ((target.x - Pet.Position.x) * static_cast<float>(Pet.GetFleeDirection().X) > 0)
        return;
    // Something may have come down there in the meantime.
    if (_targetPosition != _originalPosition && IsPathBlocked(*Context.GetPetGrid().Get(_targetPosition)))
    {
        InitialiseFlee();
        return;
    }
    Pet.Position = target;
    Manager.TriggerPet(PetStateTrigger::Complete);
}

Engine::Task<> PetStateFlee::OnExit(std::optional<StuckTrigger>)
{
    _moveDone = true;
    auto standing = StandInCellAsync(Pet.GetFleeDirection().X);
    co_await std::move(standing);
}

} // namespace Vorsk::Switcher
