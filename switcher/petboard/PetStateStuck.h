#pragma once

#include "switcher/petboard/PetState.h"

#include <vector>

namespace Vorsk::Switcher
{

// One or several items hold the pet. It goes free when the last of them has let go and nothing is in the way.
class PetStateStuck final : public PetState
{
public:
    using PetState::PetState;

    // The oldest hold on the pet, or null.
    const StuckTrigger* GetStuckTrigger() const { return _holds.empty() ? nullptr : &_holds.front().Trigger; }
    // Nothing holds the pet any more, and it will walk on with the next tick.
    bool CanLeave() const;

    Engine::Task<> OnEnter(std::optional<StuckTrigger> cause) override;
    Engine::Task<> OnExit(std::optional<StuckTrigger> cause) override;
    void Tick() override;
    void OnInteraction(const StuckTrigger& release) override;
    void OnPlayerInput() override;

private:
    struct Hold
    {
        StuckTrigger Trigger;
        int MovesLeft; // for those that end by themselves
    };

    bool IsWayFree(GridCoordinate cell) const;
    bool IsFullPathEmpty() const;
    bool EndsByItself(const StuckTrigger& trigger) const;
    std::vector<Hold>::iterator FindHold(const ZandorItem* item);
    void Release(std::vector<Hold>::iterator hold);

    std::vector<Hold> _holds; // the oldest first
};

} // namespace Vorsk::Switcher
