/*
 * Runs a wall that loses its lowest segment to hits and grows a new one after two quiet turns. The
 * parent holds the health and takes the turns for the whole wall, and its Children list starts
 * with the tip, the lowest segment. Player input leads after a short wait to an Activation, which
 * counts quiet turns, reserves the cell below the tip and then expands into it. Damage goes to
 * TakeHit, which shrinks the wall or removes it. The count, the reservation and the Children list
 * have to change together.
 */
#include "switcher/petboard/RetractableObstaclePetItem.h"

#include "core/Debug.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <string>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr int defaultHealth = 25;
constexpr int maxLowerSegments = 3;
constexpr int quietTurnsToExpand = 2;
constexpr int expansionTicks = 15;
constexpr int ticksBeforeTurn = 1;
constexpr int ticksBeforeTurnWhileExpanding = 21;

int GetHealth(std::size_t lowerSegments)
{
    // The parent counts as a segment too: three lower segments give 5 * (3 + 1) = 20.
    return RetractableObstaclePetItem::SegmentHealth * (static_cast<int>(lowerSegments) + 1);
}

} // namespace

RetractableObstaclePetItem::RetractableObstaclePetItem(PetItemConfig config, GridColor color)
    : MultiZandorItem(PetItemType::RetractableObstacle, config, color)
    , _maxHealth(defaultHealth)
    , _health(defaultHealth)
{
}

void RetractableObstaclePetItem::Initialise(IPetItemContext&)
{
    // Has to run once the children are attached, since their number sets the health.
    _maxHealth = _health = GetHealth(Children.size());
}

Engine::Task<> RetractableObstaclePetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    // Lower segments take no turn of their own, or the wall would count several quiet turns for
    // one input.
    if (IsChild())
        co_return;
    // Growing takes 15 ticks, so a wait of 21 lets it finish before the next turn is counted.
    co_await context.WaitForTicks(_isExpanding ? ticksBeforeTurnWhileExpanding : ticksBeforeTurn);
    context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> RetractableObstaclePetItem::MultiInteractAsync(PetOperation operation,
                                                                  IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
        co_return co_await TakeTurnAsync(context);
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    TakeHit(std::get<int>(operation.Data), context);
    co_return true;
}

void RetractableObstaclePetItem::TakeHit(int damage, IPetItemContext& context)
{
    _health -= damage;
    Debug::Log("After hit health " + std::to_string(_health));
    if (_health < 1)
    {
        for (MultiZandorItem* child : Children)
            child->SetState(PetItemState::Removed);
        OnKill.Raise();
        LeaveBoard(context);
        // Without this the cell would stay marked as soon to be occupied after the wall is gone.
        Reserve(nullptr);
        return;
    }
    // A hit takes one segment at most, however hard it is.
    const int segments = (_health - 1) / SegmentHealth;
    // A segment stands until its last point is lost. With three lower segments and health 20, a
    // hit of 4 leaves 16, and 15 / 5 = 3 keeps them all; a hit of 5 leaves 15, and 14 / 5 = 2
    // removes one. After a hit of 12 health 8 carries one lower segment, yet two remain until the
    // next hit.
    if (segments < static_cast<int>(Children.size()))
        Shrink(segments, context);
    OnHit.Raise(damage, _health % SegmentHealth);
}

void RetractableObstaclePetItem::Shrink(int segments, IPetItemContext& context)
{
    Debug::Log("Shrinking to segment " + std::to_string(segments));
    MultiZandorItem& tip = *Children.front();
    // Raised while the tip is still on the grid, so that listeners can show it going.
    OnShrink.Raise(segments, tip);
    tip.SetState(PetItemState::Removed);
    context.RemoveItemFromGrid(tip);
    Children.erase(Children.begin());
    // The reserved cell lay below the old tip and no longer borders the wall.
    Reserve(nullptr);
    _idleCount = 0;
}

Engine::Task<bool> RetractableObstaclePetItem::TakeTurnAsync(IPetItemContext& context)
{
    if (IsStateSet(PetItemState::Removed))
        co_return false;
    PetCell* below = context.GetPetGrid().Get(GetCellBelowTip());
    // At the board's edge or at full length the turn passes without being counted.
    if (!below || static_cast<int>(Children.size()) >= maxLowerSegments)
        co_return true;
    // The first quiet turn reserves the cell, the second grows into it. If the cell is occupied by
    // then, the count stays up and the next turn tries again.
    if (++_idleCount == 1)
        Reserve(below);
    if (_idleCount < quietTurnsToExpand)
        co_return true;

    _isExpanding = true;
    co_await context.WaitForTicks(expansionTicks);
    _isExpanding = false;
    // A hit may have destroyed the wall during the wait.
    if (!IsStateSet(PetItemState::Removed))
        Expand(context);
    co_return true;
}

void RetractableObstaclePetItem::Expand(IPetItemContext& context)
{
    // Worked out anew, because a hit during the wait may have moved the tip.
    const GridCoordinate place = GetCellBelowTip();
    const PetCell* cell = context.GetPetGrid().Get(place);
    if (!cell || cell->PathItems[0])
        return;
    auto& segment = static_cast<MultiZandorItem&>(context.GetItemFactory().Create(Type));
    segment.Parent = this;
    context.CreateItemInGrid(place, segment);
    // The new segment goes to the front, where the tip is expected.
    Children.insert(Children.begin(), &segment);
    // Growing also heals: a wall with one lower segment worn down to 7 has 15 afterwards.
    _health = GetHealth(Children.size());
    _idleCount = 0;
    Reserve(nullptr);
    // A pet under the new segment is told last, when the segment already stands in the grid, and
    // flees.
    if (cell->Pet)
        context.Send(*cell->Pet, {PetItemOp::Interact, place, this, place, {}});
    OnExpand.Raise();
}

GridCoordinate RetractableObstaclePetItem::GetCellBelowTip() const
{
    return (Children.empty() ? GetCoordinate() : Children.front()->GetCoordinate()).Down();
}

// A fleeing pet stays away from the reserved cell.
void RetractableObstaclePetItem::Reserve(PetCell* cell)
{
    // At most one cell is marked for this wall, so the old mark goes first; null just clears it.
    if (_newSegmentCell)
        _newSegmentCell->ClearState(PetCellState::ToBeOccupied);
    _newSegmentCell = cell;
    if (cell)
        cell->SetState(PetCellState::ToBeOccupied);
}

} // namespace Vorsk::Switcher
