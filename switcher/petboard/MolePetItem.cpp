/*
 * Runs a mole that counts its turns and on every third one throws a stone and then looks for
 * another hole. An Activation drives the turn, Damage goes to the inherited hit handling, and
 * other operations are refused. The turn is split by waits in which others may act, so the code
 * checks afterwards for a removal or a further jump.
 */
#include "switcher/petboard/MolePetItem.h"

#include "core/Random.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/PetGrid.h"

#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

namespace
{

constexpr int health = 40;
constexpr int turnsPerThrow = 3;
constexpr int throwAnimationTicks = 45;
constexpr int stoneFlightTicks = 17;
constexpr int stoneStartsAbove = 3; // rows
constexpr float jumpDuration = 0.2f;

} // namespace

MolePetItem::MolePetItem(PetItemConfig config, GridColor color)
    : BreakablePetItem(PetItemType::Mole, config, color, health)
{
}

Engine::Task<> MolePetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    return ActivateAsync(context);
}

Engine::Task<bool> MolePetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
        co_return co_await TakeTurnAsync(context);
    if (operation.Op != PetItemOp::Damage)
        co_return false;
    TakeHit(operation, context);
    co_return true;
}

Engine::Task<bool> MolePetItem::TakeTurnAsync(IPetItemContext& context)
{
    // The count goes 1, 2, 3: the first two turns end here. The third resets it before any wait,
    // so a turn that overlaps the throw counts from 0.
    if (++_turnsSinceThrow < turnsPerThrow)
        co_return false;
    _turnsSinceThrow = 0;
    OnThrow.Raise();
    co_await context.WaitForTicks(throwAnimationTicks);
    // The mole may be removed during the 45 ticks; then neither stone nor jump follows.
    if (IsStateSet(PetItemState::Removed))
        co_return true;
    const GridCoordinate cell = GetCoordinate();
    // A mole in row 4 has its stone spawned in row 7 of the same column.
    context.OnSpawnSwitcherItem(GridItemType::Stone, {cell.X, cell.Y + stoneStartsAbove}, 0,
                                GridItemSpawnFromPetData{nullptr, Type, stoneFlightTicks, {0, 0}});
    co_return co_await TryMoveAsync(context);
}

Engine::Task<bool> MolePetItem::TryMoveAsync(IPetItemContext& context)
{
    co_await context.WaitForTicks(1);
    if (IsStateSet(PetItemState::Removed))
        co_return false;
    MoleHolePetItem* hole = FetchBestMoleHole(context.GetPetGrid(), context.GetRandom());
    if (!hole)
        co_return false;
    const GridCoordinate target = hole->GetCoordinate();
    OnMove.Raise(target);
    // The grid learns of the new cell before the jump is waited for, so another mole's search
    // finds this path taken.
    context.RemoveAndMoveToPositionInGrid(target, *this);
    co_await context.WaitFor(jumpDuration);
    // The hole recognises a visitor of type Mole, goes back to full health and does not trap it.
    context.Send(*hole, {PetItemOp::Interact, target, this, target, {}});
    if (context.GetPetGrid().Get(target)->PathItems[0] == this) // turns in a hurry may have sent it on
        PlaceAt(target);
    co_return true;
}

MoleHolePetItem* MolePetItem::FetchBestMoleHole(const PetGrid& grid, Core::RandomSource& random)
{
    // The holes that tie for the lowest health so far. Healths of 15, 7, 9 and 7 give {15}, {7},
    // {7} and {7, 7}; chance then picks one of the two.
    std::vector<MoleHolePetItem*> weakest;
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const PetCell& cell = *grid.Get(x, y);
            // An occupied path also rules out the hole under the mole itself while it is the
            // lowest item there.
            if (!cell.Below || cell.Below->Type != PetItemType::MoleHole || cell.PathItems[0] || cell.Pet)
                continue;
            auto& hole = static_cast<MoleHolePetItem&>(*cell.Below);
            if (hole.Hidden || hole.TrappedItem)
                continue;
            if (!weakest.empty() && hole.Health < weakest.front()->Health)
                weakest.clear();
            if (weakest.empty() || hole.Health == weakest.front()->Health)
                weakest.push_back(&hole);
        }
    return weakest.empty() ? nullptr : weakest[PickIndex(random, static_cast<int>(weakest.size()))];
}

} // namespace Vorsk::Switcher
