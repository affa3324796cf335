#include "switcher/petboard/PetStateStuck.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

constexpr int movesHeld = 2;

PetVisualStates GetLook(StuckTriggerType type)
{
    switch (type)
    {
    case StuckTriggerType::Hypnotized:
        return PetVisualStates::Hypnotized;
    case StuckTriggerType::MoleStuck:
        return PetVisualStates::MoleStuck;
    case StuckTriggerType::Smoked:
        return PetVisualStates::Smoked;
    case StuckTriggerType::Frozen:
        return PetVisualStates::Frozen;
    case StuckTriggerType::Stunned:
        return PetVisualStates::Stunned;
    default:
        return PetVisualStates::Stuck;
    }
}

// These catch the pet in the middle of something that the view may have to finish.
bool IsLookOptional(StuckTriggerType type)
{
    return type == StuckTriggerType::Smoked || type == StuckTriggerType::Frozen ||
           type == StuckTriggerType::ClawGrip;
}

} // namespace

Engine::Task<> PetStateStuck::OnEnter(std::optional<StuckTrigger> cause)
{
    const StuckTriggerType type = cause ? cause->Type : StuckTriggerType::None;
    if (type == StuckTriggerType::ClawGrip)
        _holds.clear();
    // Some traps just lie under the pet. The others let go once, however often they caught it.
    if (cause)
    {
        if (const auto hold = FindHold(cause->Item); hold != _holds.end())
            hold->MovesLeft = movesHeld;
        else
            _holds.push_back({*cause, movesHeld});
    }
    if (IsLookOptional(type))
        Pet.TrySetVisualState.Raise(GetLook(type));
    else
        Pet.SetVisualState.Raise(GetLook(type), -1);
    Manager.OnPetIdle.Raise();
    co_return;
}

Engine::Task<> PetStateStuck::OnExit(std::optional<StuckTrigger>)
{
    _holds.clear();
    co_return;
}

void PetStateStuck::Tick()
{
    const auto stun = std::ranges::find(_holds, StuckTriggerType::Stunned,
                                        [](const Hold& hold) { return hold.Trigger.Type; });
    if (stun != _holds.end() && IsFullPathEmpty())
    {
        Release(stun);
        return;
    }
    if (CanLeave())
        Manager.TriggerPet(PetStateTrigger::Unblocked);
}

bool PetStateStuck::CanLeave() const
{
    return _holds.empty() && IsWayFree(Pet.GetCoordinate());
}

// What can still be hit under the pet holds it. A basket ahead is no obstacle: it only waits for the pet.
bool PetStateStuck::IsWayFree(GridCoordinate cell) const
{
    const PetGrid& grid = Context.GetPetGrid();
    const PetCell* here = grid.Get(cell);
    const PetCell* next = grid.Get(cell + Pet.GetDirection());
    return !IsPathBlocked(*here) && !(here->Below && here->Below->CanBeHit()) &&
           (!next || !IsPathBlocked(*next) || next->PathItems[0]->Type == PetItemType::SnakeBasket);
}

bool PetStateStuck::IsFullPathEmpty() const
{
    const PetGrid& grid = Context.GetPetGrid();
    for (GridCoordinate cell = Pet.GetCoordinate(); grid.Get(cell); cell = cell + Pet.GetDirection())
        if (!IsWayFree(cell))
            return false;
    return true;
}

std::vector<PetStateStuck::Hold>::iterator PetStateStuck::FindHold(const ZandorItem* item)
{
    return std::ranges::find_if(_holds,
                                [item](const Hold& hold) { return item && hold.Trigger.Item == item; });
}

void PetStateStuck::OnInteraction(const StuckTrigger& release)
{
    if (const auto hold = FindHold(release.Item); hold != _holds.end())
        Release(hold);
}

void PetStateStuck::Release(std::vector<Hold>::iterator hold)
{
    _holds.erase(hold);
    Pet.SetVisualState.Raise(_holds.empty() ? PetVisualStates::Idle : GetLook(_holds.back().Trigger.Type),
                             -1);
    // When it cannot walk on even now, that may have been the last move.
    if (!CanLeave())
        Manager.OnPetIdle.Raise();
}

bool PetStateStuck::EndsByItself(const StuckTrigger& trigger) const
{
    if (trigger.Type == StuckTriggerType::Stunned)
        return true;
    // A barrel or snowball that fell right onto the pet broke there: no hit can set the pet free.
    return (trigger.Type == StuckTriggerType::Smoked || trigger.Type == StuckTriggerType::Frozen) &&
           !(trigger.Item && Context.GetPetItemManager().ItemCache().Contains(*trigger.Item));
}

void PetStateStuck::OnPlayerInput()
{
    for (std::size_t i = 0; i < _holds.size();)
    {
        if (EndsByItself(_holds[i].Trigger) && --_holds[i].MovesLeft <= 0)
            Release(_holds.begin() + static_cast<std::ptrdiff_t>(i));
        else
            ++i;
    }
}

} // namespace Vorsk::Switcher
