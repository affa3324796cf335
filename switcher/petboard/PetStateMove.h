#pragma once

#include "switcher/petboard/PetStateWalk.h"

namespace Vorsk::Switcher
{

// The pet walks as far as the way is free, and meets what it passes.
class PetStateMove final : public PetStateWalk
{
public:
    using PetStateWalk::PetStateWalk;

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    Engine::Task<> OnExit(std::optional<StuckTrigger> cause) override;
    void Tick() override;

private:
    GridCoordinate FindTarget() const;
    void PullTo(const ZandorItem& holder);
    // One tick of the walk. It does not wait for the one before, which may still wait for an item's answer.
    Engine::Task<> WalkAsync();
    // Answers whether the walk ends here.
    Engine::Task<bool> NotifyCells(GridCoordinate cell);

    const PetCellMoveData* _currentMove = nullptr;
    float _movementDelta = 0; // the middle of the last step
};

} // namespace Vorsk::Switcher
