/*
 * Turns the operations that reach a bomb into timed blasts. InteractAsync sorts them into a
 * landing from the pet board, a trigger by a colour bomb, and an ordinary hit or swap, which ends
 * in a single blast or a merged one. A blast changes no neighbour directly: it queues a damage
 * request per cell and passes the same cell, converted to pet space, to the pet board. The hits of
 * one blast carry a common process index, and bombs from one colour bomb also share a list of
 * cells already hit.
 */
#include "switcher/items/BombGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/PetSpace.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <algorithm>
#include <variant>

namespace Vorsk::Switcher
{

namespace
{

constexpr float ringDelay = 0.08f;

} // namespace

BombGridItem::BombGridItem(GridItemConfig config)
    : PowerUpGridItem(GridItemType::Bomb, config)
{
}

Engine::Task<> BombGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
        LandFromPetBoard(context, *this, operation, OnPetSpawn, [this] { KillItem.Raise(); });
    else if (operation.Op == GridItemOp::ColorBombActivation && !IsStateSet(GridItemState::PrebookedByItem))
    {
        // PrebookedByItem is set before the wait, so a second trigger during the delay fails the
        // test above.
        const auto& data = std::get<ColorBombTriggerActivationData>(operation.Data);
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent | GridItemState::PrebookedByItem);
        _colorBombIndex = data.bombBombIndex;
        context.PreventIdleState(0.2f);
        co_await context.WaitForTicks(data.Delay);
        // The position is read after the delay, so the blast is centred on the cell the bomb has
        // by then.
        SimpleBombActivation(context, GridCoordinate(Position), true);
    }
    else if ((operation.Op == GridItemOp::Activation || operation.Op == GridItemOp::Damage) &&
             CanGoOff(operation.Op))
    {
        const bool isActivation = operation.Op == GridItemOp::Activation;
        context.PreventIdleState(0.2f);
        if (isActivation)
            context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent);
        // Another bomb sets this one off with a delay, whether by its blast or by a swap.
        GridItem* other = operation.InteractingItem;
        const bool isFromBomb = other && other->Type == GridItemType::Bomb;
        if (isFromBomb)
        {
            // The other bomb's removal is started without being awaited, so it runs alongside the
            // delay.
            context.Start(context.RemoveItemAsync(*other));
            co_await context.WaitFor(context.GetSettings().DelayBetweenBombBombActivation);
        }
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::PrebookedByItem);
        // Only a swap with a bomb merges the two. A bomb reached by another's blast sits out the
        // delay and then explodes alone.
        if (isActivation && isFromBomb)
            co_await ExplodeWithOtherBombAsync(context, operation.InteractingCoordinate);
        else
            SimpleBombActivation(context, operation.TargetCoordinate, true);
    }
}

void BombGridItem::SimpleBombActivation(IInteractionContext& context, GridCoordinate center,
                                        bool removeFromGrid)
{
    // Started, not awaited: the caller carries on before the second ring is hit.
    context.Start(ExplodeAsync(context, center, removeFromGrid));
}

Engine::Task<> BombGridItem::ExplodeAsync(IInteractionContext& context, GridCoordinate center,
                                          bool removeFromGrid)
{
    // A bomb already on its way out raises no events and hits nothing.
    if (IsStateSet(GridItemState::MarkedForRemoval))
        co_return;
    BombExplode.Raise(false);
    if (removeFromGrid)
        context.Start(context.RemoveItemAsync(*this));
    TileExplosionView.Raise(false, center);

    context.BumpCurrentProcessIndex();
    // Kept in a local because another blast may bump the index while this one waits between its
    // rings.
    const int groupIndex = context.GetCurrentProcessIndex();
    for (const GridCoordinate offset : BombExplosionPatterns::First)
        BombTileDamage(context, center + offset, groupIndex);
    co_await context.WaitFor(ringDelay);
    for (const GridCoordinate offset : BombExplosionPatterns::Second)
        BombTileDamage(context, center + offset, groupIndex);
    // A bomb without a cell is not taken off the grid, so its end is announced here, after the
    // last ring.
    if (!removeFromGrid)
        KillItem.Raise();
}

void BombGridItem::BombTileDamage(IInteractionContext& context, GridCoordinate cell, int groupIndex)
{
    if (_colorBombIndex != -1)
    {
        // The bombs of one colour bomb hit each cell once.
        auto& hitCells = context.GetSpecialItemRegisters().ColorBombBombTargets[_colorBombIndex];
        // Two bombs three columns apart in one row overlap in two columns of five cells. Those ten
        // cells are hit by whichever bomb comes first, and the other skips them on the pet board
        // too.
        if (std::ranges::find(hitCells, cell) != hitCells.end())
            return;
        hitCells.push_back(cell);
        // The combo's index replaces the blast's own, so hits from different bombs of the combo
        // count under one index.
        groupIndex = _colorBombIndex;
    }
    context.AddProcessRequest(cell, this, cell, GridItemOp::Damage, {.IndexOverride = groupIndex});

    IPetInteractionContext* pet = context.GetPetInteractionContext();
    const GridCoordinate petCell = ConvertToPetSpaceAbsolute(cell);
    if (pet && pet->IsInsideGrid(petCell) && !pet->ShieldInColumn(petCell))
        pet->DealDamageToCell(petCell, {.Damage = pet->GetBoosterDamage()}, *this);
}

Engine::Task<> BombGridItem::ExplodeWithOtherBombAsync(IInteractionContext& context, GridCoordinate center)
{
    // Outlasts the whole sequence: 1.75 for the build-up and three ring pauses of 0.08 make 1.99.
    context.PreventIdleState(2.2f);
    // The cell stays reserved through the build-up and the rings; the last statement gives it
    // back.
    context.Start(context.RemoveItemAsync(center, {.ReserveCell = true, .KeepView = true}));
    BigBombAnimation.Raise();
    co_await context.WaitFor(1.75f);
    BigBombShakeTrigger.Raise();
    BombExplode.Raise(true);
    KillItem.Raise();
    TileExplosionView.Raise(true, center);

    context.BumpCurrentProcessIndex();
    const HitOptions hit{.IndexOverride = context.GetCurrentProcessIndex()};
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    // The first three rings hold 9, 16 and 24 cells, together the 49 of a 7 x 7 square.
    for (int ring = 0; ring < 3; ++ring)
    {
        for (const GridCoordinate offset : BombExplosionPatterns::Rings[ring])
        {
            const GridCoordinate cell = center + offset;
            context.AddProcessRequest(cell, this, cell, GridItemOp::Damage, hit);
            if (pet)
                pet->DealDamageToCell(ConvertToPetSpaceAbsolute(cell), {.Damage = pet->GetBoosterDamage()},
                                      *this);
        }
        co_await context.WaitFor(ringDelay);
    }
    context.GetCellGrid().ClearStateOnCell(center, GridCellState::CellSpawnReserved);
}

// Needs a pet board, as the context's pointer is used unchecked. The hits run along one row from
// the middle outwards: column 4 gives 4, 3, 5, 2, 6.
void BombGridItem::SimpleBombActivationPetOnly(IInteractionContext& context, GridCoordinate petCell)
{
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    BombExplodePet.Raise(petCell);
    for (const int dx : {0, -1, 1, -2, 2})
    {
        const GridCoordinate cell = petCell + GridCoordinate(dx, 0);
        pet->DealDamageToCell(cell, {.Damage = pet->GetBoosterDamage(), .AffectAll = true}, *this);
    }
    KillItem.Raise();
}

} // namespace Vorsk::Switcher
