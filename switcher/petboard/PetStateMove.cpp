/*
 * Walks the pet to the farthest cell it can plan for and lets the cells on the way react. Entry
 * chooses the target and a glide record by distance. Tick then starts WalkAsync, which glides one
 * step, notifies the current and the next cell, registers the pet in the cell it enters and
 * triggers Complete at the end. Several of these steps may be waiting at once, so they share
 * _moveDone as the sign that the walk is over.
 */
#include "switcher/petboard/PetStateMove.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <cmath>
#include <cstdlib>

namespace Vorsk::Switcher
{

namespace
{

constexpr float epsilon = 1e-4f;
constexpr int longestSlowWalk = 3;

// The pet plans to walk through these; they catch it on the way.
bool IsTrapOnTheWay(PetItemType type)
{
    return type == PetItemType::SmokeBarrel || type == PetItemType::Snowball ||
           type == PetItemType::SnakeBasket;
}

// These hold the pet where they stand.
bool PullsPet(StuckTriggerType type)
{
    return type == StuckTriggerType::MushroomStuck || type == StuckTriggerType::Smoked ||
           type == StuckTriggerType::Frozen || type == StuckTriggerType::ClawGrip;
}

} // namespace

Engine::Task<> PetStateMove::OnEnter(std::optional<StuckTrigger>)
{
    Start(FindTarget());
    const int distance = std::abs(_targetPosition.X - _originalPosition.X);
    // Without a free cell ahead there is no record to glide by. _moveDone keeps Tick from starting
    // a walk with _currentMove unset.
    if (distance == 0)
    {
        _moveDone = true;
        Manager.TriggerPet(PetStateTrigger::Complete);
        co_return;
    }
    // A distance of 1 takes entry 0, a distance of 4 takes entry 3 and the fast look. FindTarget
    // sets no limit, so the settings need an entry for the longest straight walk on the board.
    _currentMove = &Context.GetSettings().PlayerPetSettings.CellMoveData[distance - 1];
    Pet.SetVisualState.Raise(
        distance > longestSlowWalk ? PetVisualStates::MovingFast : PetVisualStates::MovingSlow, distance - 1);
}

GridCoordinate PetStateMove::FindTarget() const
{
    const PetGrid& grid = Context.GetPetGrid();
    GridCoordinate target = Pet.GetCoordinate();
    // Traps count as passable although they block, because the walk has to reach them to be
    // caught. A cell that already holds the pet passes too, since its registration runs ahead of
    // its position.
    while (true)
    {
        const GridCoordinate next = target + Pet.GetDirection();
        const PetCell* cell = grid.Get(next);
        if (!cell || cell->DoesAboveItemsBlockMovement() ||
            (IsPathBlocked(*cell) && !IsTrapOnTheWay(cell->PathItems[0]->Type) && !cell->Pet))
            return target;
        target = next;
    }
}

void PetStateMove::Tick()
{
    if (!_moveDone)
        Context.Start(WalkAsync());
}

Engine::Task<> PetStateMove::WalkAsync()
{
    const int direction = Pet.GetDirection().X;
    // Walking right at 2.3, the cell ahead is 3 and the one behind is 2. Walking left from 3 to 2
    // the roles swap, and the same 2.3 has 2 ahead and 3 behind.
    const auto ahead = [direction](float value)
    { return static_cast<int>(direction > 0 ? std::ceil(value) : std::floor(value)); };
    const auto behind = [direction](float value)
    { return static_cast<int>(direction > 0 ? std::floor(value) : std::ceil(value)); };

    Glide(*_currentMove);

    // On the border of two cells the pet is not in the next one yet.
    float x = Pet.Position.x;
    // A position that rounding has carried to 3.00005 on the way right becomes 2.99995, so the
    // entered cell stays 3 instead of jumping to 4.
    if (!IsNear(Pet.Position, Pet.PreviousPosition))
        x -= epsilon * static_cast<float>(direction);
    const GridCoordinate entering(ahead(x), ahead(Pet.Position.y));
    // The middle of the step decides which cell is current. Walking right, steps from 2.7 to 2.9
    // and from 2.9 to 3.2 have their middles near 2.8 and 3.05; rounded down these give 2 and 3,
    // so the second step has crossed a border.
    const float previousDelta = _movementDelta;
    _movementDelta = (x + Pet.PreviousPosition.x) / 2;
    const GridCoordinate current(behind(_movementDelta), behind(Pet.Position.y));
    const bool hasCrossedBorder = (behind(_movementDelta) - behind(previousDelta)) * direction > 0;

    // An answer may take several ticks. The cells above were worked out before the wait, so they
    // still belong to this step when later ticks have moved the pet on.
    if (co_await NotifyCells(current))
        co_return;

    const PetCell* next = Context.GetPetGrid().Get(current + Pet.GetDirection());
    if (hasCrossedBorder && next && IsPathBlocked(*next))
    {
        Manager.TriggerPet(PetStateTrigger::Complete);
        co_return;
    }
    if (IsOnTheWay(direction))
    {
        // At 2.3 on the way right the pet is already registered in cell 3. The test for a pet in
        // the cell keeps it from being registered there again on the following ticks.
        const PetCell* cell = Context.GetPetGrid().Get(entering);
        if (cell && !cell->Pet && !cell->DoesPathItemsBlockMovement())
            Context.RemoveAndMoveToPositionInGrid(entering, Pet);
        co_return;
    }
    // The goal is left out, so that no item there can end this step before Complete is triggered.
    if (_targetPosition != ZandorSimulationSettings::GetGoalPosition(Pet.ModeType))
    {
        if (co_await NotifyCells(_targetPosition))
            co_return;
    }
    Manager.TriggerPet(PetStateTrigger::Complete);
}

Engine::Task<bool> PetStateMove::NotifyCells(GridCoordinate cell)
{
    const PetGrid& grid = Context.GetPetGrid();
    if (const PetCell* here = grid.Get(cell))
    {
        if (co_await here->NotifyCell(Pet, cell, true, Context))
            co_return true;
    }
    const GridCoordinate nextCell = cell + Pet.GetDirection();
    const PetCell* next = grid.Get(nextCell);
    if (!next)
        co_return false;
    const bool isCaught = co_await next->NotifyCell(Pet, nextCell, false, Context);
    // The wait may outlast the walk. Once OnExit has set _moveDone, a late answer must not trigger
    // Complete for the state that follows. Otherwise an item that still blocks after its notice
    // ends the walk in front of it.
    if (_moveDone || !next->DoesPathItemsBlockMovement())
        co_return isCaught;
    Manager.TriggerPet(PetStateTrigger::Complete);
    co_return true;
}

// A big mushroom that catches the pet on one half may carry crates on the other.
void PetStateMove::PullTo(const ZandorItem& holder)
{
    const ZandorItem* top = Context.GetPetGrid().Get(holder.GetCoordinate())->GetTopPathItem();
    // A top item of the holder's own type counts as free even when it blocks. If something else
    // blocks there, the pet returns to the cell that the item cache has for it, so the cache must
    // know the pet.
    const bool isFree = !top || top->Type == holder.Type || !top->BlocksMovement();
    Pet.Position = isFree ? holder.Position : Context.GetPetItemManager().ItemCache().Find(Pet)->ToVector2();
}

Engine::Task<> PetStateMove::OnExit(std::optional<StuckTrigger> cause)
{
    // Set before anything waits, so that Tick starts no further steps and late answers in
    // NotifyCells trigger nothing.
    _moveDone = true;
    if (cause && PullsPet(cause->Type) && cause->Item)
    {
        // A pulled pet takes the holder's place, not the last cell it reached. Registering comes
        // second because it goes by the coordinate the pet has after the pull.
        PullTo(*cause->Item);
        RegisterInOwnCell();
        co_return;
    }
    co_await StandInCellAsync(Pet.GetDirection().X);
}

} // namespace Vorsk::Switcher
