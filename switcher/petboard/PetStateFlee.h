#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/petboard/PetState.h"

namespace Vorsk::Switcher
{

// Something came down on the pet: it runs back to the next free cell.
class PetStateFlee final : public PetState
{
public:
    using PetState::PetState;

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    Engine::Task<> OnExit(std::optional<StuckTrigger> cause) override;
    void Tick() override;

private:
    void InitialiseFlee();
    GridCoordinate FindTarget() const;

    GridCoordinate _originalPosition;
    GridCoordinate _targetPosition;
    bool _moveDone = true;
    float _timeElapsed = 0;
};

} // namespace Vorsk::Switcher
