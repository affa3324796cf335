#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/petboard/PetState.h"

namespace Vorsk::Switcher
{

struct PetCellMoveData;

// What walking and fleeing share: the pet glides from one cell to another by a record of the settings.
class PetStateWalk : public PetState
{
protected:
    using PetState::PetState;

    void Start(GridCoordinate target);
    // One tick of the way.
    void Glide(const PetCellMoveData& move);
    // Whether the target still lies ahead in this direction.
    bool IsOnTheWay(int direction) const;

    // Ends the walk on the last whole cell that it has reached.
    Engine::Task<> StandInCellAsync(int direction);
    void RegisterInOwnCell();

    GridCoordinate _originalPosition;
    GridCoordinate _targetPosition;
    bool _moveDone = true;

private:
    float _timeElapsed = 0;
};

} // namespace Vorsk::Switcher
