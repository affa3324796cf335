#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/petboard/PetState.h"

namespace Vorsk::Switcher
{

struct PetCellMoveData;

// The pet walks as far as the way is free, and meets what it passes.
class PetStateMove final : public PetState
{
public:
    using PetState::PetState;

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    Engine::Task<> OnExit(std::optional<StuckTrigger> cause) override;
    void Tick() override;

private:
    GridCoordinate FindTarget() const;
    // One tick of the walk. It does not wait for the one before, which may still wait for an item's answer.
    Engine::Task<> WalkAsync();
    // Answers whether the walk ends here.
    Engine::Task<bool> NotifyCells(GridCoordinate cell);

    GridCoordinate _originalPosition;
    GridCoordinate _targetPosition;
    const PetCellMoveData* _currentMove = nullptr;
    bool _moveDone = true;
    float _timeElapsed = 0;
    float _movementDelta = 0; // the middle of the last step
};

} // namespace Vorsk::Switcher
