#pragma once

#include "switcher/petboard/PetStateWalk.h"

namespace Vorsk::Switcher
{

// Something came down on the pet: it runs back to the next free cell.
class PetStateFlee final : public PetStateWalk
{
public:
    using PetStateWalk::PetStateWalk;

    static constexpr float TotalMovementDuration = 0.8f; // seconds, for whoever has no settings

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    Engine::Task<> OnExit(std::optional<StuckTrigger> cause) override;
    void Tick() override;

private:
    void InitialiseFlee();
    GridCoordinate FindTarget() const;
};

} // namespace Vorsk::Switcher
