#pragma once

#include "switcher/petboard/PetState.h"

namespace Vorsk::Switcher
{

// The pet rests until the way is free, and for ever in its goal.
class PetStateIdle final : public PetState
{
public:
    using PetState::PetState;

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    void Tick() override;

private:
    bool _isAboutToMove = false; // unless something comes into its way first
};

} // namespace Vorsk::Switcher
