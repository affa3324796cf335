/*
 * Builds the player's pet on the board, runs its state machine and answers questions about what it
 * can do. TriggerPet puts triggers in a queue, and one coroutine takes them out in order, looks
 * each up in a table for the active state, and waits for the old state's exit and the new state's
 * entry before it takes the next. A state can therefore raise further triggers while it is
 * entered, and they wait their turn. The questions about movement read the active state together
 * with the cells around the pet.
 */
#include "switcher/petboard/PlayerPetManager.h"

#include "engine/base/Errors.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

struct Transition
{
    PetStateType From;
    PetStateTrigger Trigger;
    PetStateType To;
};

// A pair that is absent here is ignored, so a fleeing pet reacts to Complete alone and cannot be
// held. A held pet needs two Unblocked triggers to walk again: the first leads from Stuck to Idle,
// the second from Idle to Move.
constexpr Transition transitions[] = {{PetStateType::Idle, PetStateTrigger::Unblocked, PetStateType::Move},
                                      {PetStateType::Idle, PetStateTrigger::Stuck, PetStateType::Stuck},
                                      {PetStateType::Idle, PetStateTrigger::Flee, PetStateType::Flee},
                                      {PetStateType::Move, PetStateTrigger::Complete, PetStateType::Idle},
                                      {PetStateType::Move, PetStateTrigger::Stuck, PetStateType::Stuck},
                                      {PetStateType::Move, PetStateTrigger::Flee, PetStateType::Flee},
                                      {PetStateType::Stuck, PetStateTrigger::Unblocked, PetStateType::Idle},
                                      {PetStateType::Stuck, PetStateTrigger::Stuck, PetStateType::Stuck},
                                      {PetStateType::Stuck, PetStateTrigger::Flee, PetStateType::Flee},
                                      {PetStateType::Flee, PetStateTrigger::Complete, PetStateType::Idle}};

// Runs while the manager is still under construction, before its states exist, so the manager may
// be stored here but not yet asked anything. Both ends of the way are checked before the pet is
// made, so a board that is too small leaves no item behind.
PlayerPetItem& MakePet(PlayerPetManager& manager, ZandorModeType mode, IPetItemContext& context)
{
    const GridCoordinate start = ZandorSimulationSettings::GetStartPosition(mode);
    const PetGrid& grid = context.GetPetGrid();
    if (!grid.Get(start) || !grid.Get(ZandorSimulationSettings::GetGoalPosition(mode)))
        throw Engine::ArgumentError("PetGrid: the pet's way does not fit on the board", "PetGrid");
    auto& pet = context.GetItemFactory().Make<PlayerPetItem>(manager, mode, start);
    context.AddItemToGrid(start, pet);
    return pet;
}

} // namespace

PlayerPetManager::PlayerPetManager(ZandorModeType mode, IPetItemContext& context)
    : _context(context)
    , _pet(MakePet(*this, mode, context))
    , _idle(*this, context)
    , _move(*this, context)
    , _stuck(*this, context)
    , _flee(*this, context)
{
}

PetState& PlayerPetManager::GetState(PetStateType type)
{
    switch (type)
    {
    case PetStateType::Move:
        return _move;
    case PetStateType::Stuck:
        return _stuck;
    case PetStateType::Flee:
        return _flee;
    default:
        return _idle;
    }
}

void PlayerPetManager::OnThreat()
{
    // In the other states the threat is ignored.
    if (_activeState == PetStateType::Idle)
        _pet.OnThreat.Raise();
}

void PlayerPetManager::TriggerPet(PetStateTrigger trigger, std::optional<StuckTrigger> cause)
{
    // A trigger may come without a cause, but a cause that is given has to name a real hold.
    if (cause && cause->Type == StuckTriggerType::None)
        throw Engine::ArgumentOutOfRangeError("data", "Nothing holds the pet.");
    // While a transition runs, queuing is enough, because the running loop looks at the queue
    // again after each trigger.
    _triggers.push_back({trigger, cause});
    if (!_isTransitioning)
        _context.Start(RunTransitionsAsync());
}

Engine::Task<> PlayerPetManager::RunTransitionsAsync()
{
    // An item that fails when the pet meets it must not freeze the pet.
    struct Running
    {
        // The destructor also runs when a state throws, so the next TriggerPet can start the loop
        // again. Triggers that were still queued then run first.
        bool& Flag;
        ~Running() { Flag = false; }
    };
    _isTransitioning = true;
    const Running running{_isTransitioning};
    while (!_triggers.empty())
    {
        // Copied and removed before the states run, so a trigger whose state throws is not
        // repeated.
        const Trigger trigger = _triggers.front();
        _triggers.pop_front();
        // The state at this moment decides, not the one at the time of queuing. With Stuck and
        // Unblocked queued on an idle pet, the first leads to Stuck and the second back to Idle.
        const auto* transition = std::ranges::find_if(
            transitions, [&](const Transition& candidate)
            { return candidate.From == _activeState && candidate.Trigger == trigger.Type; });
        if (transition == std::end(transitions))
            continue;
        // A second hold on a held pet enters Stuck again without leaving it, so OnEnter has to
        // cope with repeated calls.
        if (transition->To != _activeState)
        {
            co_await GetState(_activeState).OnExit(trigger.Cause);
            _activeState = transition->To;
        }
        co_await GetState(_activeState).OnEnter(trigger.Cause);
    }
}

bool PlayerPetManager::EvaluateStartMoveCondition() const
{
    const PetGrid& grid = _context.GetPetGrid();
    const GridCoordinate cell = _pet.GetCoordinate();
    const PetCell* next = grid.Get(cell + _pet.GetDirection());
    // At the end of the row there is no next cell, so the answer is false. In the pet's own cell
    // just the path items count, not those above.
    return next && !next->DoesPathItemsBlockMovement() && !next->DoesAboveItemsBlockMovement() &&
           !grid.Get(cell)->DoesPathItemsBlockMovement();
}

bool PlayerPetManager::CanPetMove() const
{
    switch (_activeState)
    {
    case PetStateType::Idle:
        return EvaluateStartMoveCondition();
    case PetStateType::Stuck:
        // A claw's grip counts as movement, since the claw carries the pet on by itself. The
        // oldest hold is the one looked at.
        return _stuck.CanLeave() ||
               (GetStuckTrigger() && GetStuckTrigger()->Type == StuckTriggerType::ClawGrip);
    default:
        return true;
    }
}

bool PlayerPetManager::CanBeInteractedWith(const ZandorItem& item) const
{
    // A pet claw may reach the pet in any state; other items have to wait while it is held or
    // flees.
    return item.Type == PetItemType::ClawPet || _activeState == PetStateType::Idle ||
           _activeState == PetStateType::Move;
}

bool PlayerPetManager::ShouldUpdatePetView() const
{
    return (_activeState == PetStateType::Move || _activeState == PetStateType::Flee) && !_isTransitioning;
}

void PlayerPetManager::GoalReached()
{
    // The exchange sets the flag before the event is raised, so repeated calls, even from a
    // listener, raise it once as long as PetInGoal stays set.
    if (!std::exchange(PetInGoal, true))
        OnGoalReached.Raise();
}

} // namespace Vorsk::Switcher
