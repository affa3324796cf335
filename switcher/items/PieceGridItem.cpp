/*
 * Decides how a piece leaves the board: by damage, in a match, for a colour bomb, or by turning
 * into a power-up. For a match that creates a power-up, SetupPowerUpValues has to be called before
 * the removal operation, which then picks one of four exits. Each of these ways counts the piece
 * as collected, and the match and colour bomb exits also hit the neighbours. State flags keep the
 * paths apart while their coroutines wait.
 */
#include "switcher/items/PieceGridItem.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/MissileGridItem.h"

#include <variant>

namespace Vorsk::Switcher
{

PieceGridItem::PieceGridItem(GridColor color, GridItemConfig config)
    : GridItem(GridItemType::Piece, config, color)
{
}

void PieceGridItem::SetupPowerUpValues(GridItemType powerUpSpawn, GridCoordinate coordinate)
{
    _powerUpSpawn = powerUpSpawn;
    _powerUpLocation = coordinate;
}

Engine::Task<> PieceGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // The pet board waits for everything that the player's own move has removed.
    if (operation.InteractingItem && operation.InteractingItem->IsStateSet(GridItemState::Intent))
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent);

    // A booked piece skips the explosion and gets the base class's handling, so this path can't
    // take it from the colour bomb that claimed it.
    if (operation.Op == GridItemOp::Damage && !IsStateSet(GridItemState::PrebookedByItem))
        return ExplodeAsync(context);
    if (operation.Op == GridItemOp::PieceMatchRemoval)
        return LeaveInMatchAsync(operation.TargetCoordinate, operation.GroupIndex, context);
    if (operation.Op == GridItemOp::ColorBombActivation)
    {
        const int delay = std::get<ColorBombTriggerActivationData>(operation.Data).Delay;
        return LeaveToColorBombAsync(delay, operation.GroupIndex, context);
    }
    return GridItem::InteractAsync(operation, context);
}

Engine::Task<> PieceGridItem::ExplodeAsync(IInteractionContext& context)
{
    PieceExplosion.Raise();
    ReleaseTarget(context);
    co_await context.RemoveItemAsync(*this);
    Collect(ToGridCoord(Position), context);
}

Engine::Task<> PieceGridItem::LeaveInMatchAsync(GridCoordinate cell, int groupIndex,
                                                IInteractionContext& context)
{
    const SwitcherSimulationSettings& settings = context.GetSettings();
    // Tested before the location, because the piece that turns into the power-up is given both
    // values.
    if (_powerUpSpawn != GridItemType::None)
    {
        Leave(cell, groupIndex, {.ReserveCell = true, .KeepView = true}, context);
        // One simulation step short, made up after the creation: with times of 0.30 and 0.02 it
        // waits 0.28 and then 0.02, as long as the pieces that fly in.
        co_await context.WaitFor(settings.PiecesSpawnPowerUpTime - settings.FixedDeltaTime);
        // The view stays until the power-up has appeared in its place.
        const auto powerUp = context.CreateItemAsync(cell, _powerUpSpawn);
        co_await context.WaitFor(settings.FixedDeltaTime);
    }
    else if (_powerUpLocation.HasValue())
    {
        Leave(cell, groupIndex, KeepView, context);
        PieceMoveToPowerUpTarget.Raise(_powerUpLocation);
        co_await context.WaitFor(settings.PiecesSpawnPowerUpTime);
        // Lifts the reservation on the piece's old cell once the flight time has passed, so that
        // the cell can be filled again.
        context.GetCellGrid().ClearStateOnCell(cell, GridCellState::CellSpawnReserved);
    }
    else if (!IsStateSet(GridItemState::TargetedByColorBomb))
    {
        const float shrink = settings.SwitcherPieceMatchShrink;
        ShrinkItem.Raise();
        ReleaseTarget(context);
        Leave(cell, groupIndex, KeepView, context);
        co_await context.WaitFor(shrink / 3);
        PieceExplosion.Raise();
        // Three quarters of the shrink time, on top of the third above: 0.12 gives 0.04 + 0.09 =
        // 0.13 in total.
        co_await context.WaitFor(shrink + shrink * -0.25f);
    }
    else
    {
        // A colour bomb has claimed this piece, so it goes without any shrink time, and the method
        // ends before KillItem.
        PieceExplosion.Raise();
        context.Start(context.RemoveItemAsync(cell, {.Ticks = 0}));
        AdjacentDamage(cell, groupIndex, context);
        Collect(cell, context);
        co_return;
    }
    Collect(cell, context);
    KillItem.Raise();
}

Engine::Task<> PieceGridItem::LeaveToColorBombAsync(int delay, int groupIndex, IInteractionContext& context)
{
    co_await context.WaitForTicks(delay);
    co_await context.WaitUntil([this] { return !IsStateSet(GridItemState::Swapping); });

    // Read after both waits, since a swap may have carried the piece to another cell.
    const GridCoordinate cell = ToGridCoord(Position);
    AdjacentDamage(cell, groupIndex, context);
    // By the time this hit arrives the piece is leaving, so that it reaches what lies under it.
    context.AddProcessRequest(cell, this, cell, GridItemOp::Damage);
    context.Start(context.RemoveItemAsync(*this));
    Collect(cell, context);
    KillItem.Raise();
}

Engine::Task<GridItem*> PieceGridItem::ReplacePieceWithPowerUp(IInteractionContext& context, int spawnDelay,
                                                               GridItemType replaceType)
{
    // Booked before the first wait, so that damage during the delay doesn't explode the piece
    // before it is replaced.
    context.GetCellGrid().SetStateOnItem(*this, GridItemState::PrebookedByItem);
    co_await context.WaitForTicks(spawnDelay);
    Highlight.Raise();
    const auto hasLeft = [this] { return IsStateSet(GridItemState::MarkedForRemoval); };
    // Waits until the piece has settled or something else has removed it. Replacing it in mid-move
    // could put the power-up in the wrong cell.
    co_await context.WaitUntil([&] { return hasLeft() || (!IsSwapping() && !IsFalling()); });
    if (hasLeft())
        co_return nullptr;
    if (replaceType == GridItemType::None)
    {
        // It stays a piece, and a later match removal takes the exit for claimed pieces.
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::TargetedByColorBomb);
        co_return this;
    }

    const GridCoordinate cell(Position);
    // The new item starts out claimed, so CanGoOff refuses to set it off while that state lasts.
    GridItem& item =
        context.ReplaceItem(cell, replaceType, GridItemConfig::Default, GridItemState::TargetedByColorBomb);
    if (auto* missile = dynamic_cast<MissileGridItem*>(&item))
    {
        missile->DisableTakeOffBlast = true;
        missile->StartTakeOffAnimationOnly.Raise();
    }
    if (auto* powerUp = dynamic_cast<PowerUpGridItem*>(&item))
        powerUp->Highlight.Raise();
    // A replaced piece goes through none of the exits above, so it is counted here.
    Collect(cell, context);
    co_return &item;
}

void PieceGridItem::Leave(GridCoordinate cell, int groupIndex, RemovalOptions options,
                          IInteractionContext& context)
{
    context.Start(context.RemoveItemAsync(*this, options));
    AdjacentDamage(cell, groupIndex, context);
}

void PieceGridItem::AdjacentDamage(GridCoordinate cell, int groupIndex, IInteractionContext& context)
{
    // Diagonal cells aren't touched. The group's index goes along, so that the requests of one
    // match share it.
    for (const GridCoordinate neighbour : {cell.Up(), cell.Down(), cell.Left(), cell.Right()})
        context.AddProcessRequestInstant(cell, this, neighbour, GridItemOp::AdjacentDamage,
                                         {.IndexOverride = groupIndex});
}

void PieceGridItem::Collect(GridCoordinate cell, IInteractionContext& context)
{
    context.CollectItem(GridItemType::Piece, Color, cell);
}

void PieceGridItem::ReleaseTarget(IInteractionContext& context)
{
    // The destination may still be marked for this piece, and the mark would outlast it.
    if (TargetCoordinate.HasValue())
        context.GetCellGrid().ClearStateOnCell(TargetCoordinate, GridCellState::ToBeOccupied);
}

} // namespace Vorsk::Switcher
