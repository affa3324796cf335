/*
 * Flies a projectile up through the pet board, one step per tick, until it strikes or leaves the
 * top. Tick looks at the current cell in a fixed order: shield, path items, the item below, the
 * pet, and last the item above, which is struck only after a short delay. Strikes are Damage
 * operations of 1. KillItem is raised when the flight ends, and Tick returns true when the
 * projectile is done.
 */
#include "switcher/petboard/MatchProjectilePetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

namespace Vorsk::Switcher
{

namespace
{

constexpr float topOfFlight = 16;
constexpr int ticksToAboveItem = 5;
constexpr int slotsInReach = 3;

PetOperation MakeHit(MatchProjectilePetItem& projectile, GridCoordinate cell)
{
    return {PetItemOp::Damage, cell, &projectile, cell, 1};
}

} // namespace

MatchProjectilePetItem::MatchProjectilePetItem(Engine::Vec2f position, GridColor color)
    : ZandorItem(PetItemType::Projectile, PetItemConfig::Default, color)
{
    Position = PreviousPosition = position;
}

bool MatchProjectilePetItem::Tick(IPetItemContext& context)
{
    if (Position.y > topOfFlight)
    {
        KillItem.Raise(false);
        return true;
    }
    // It strikes in the cell where the last tick brought it, so that its view is seen to arrive.
    const GridCoordinate coordinate = FloorToGridCoord(Position);
    PreviousPosition = Position;
    Position.y += context.GetSettings().ProjectileStep();

    if (_targetCell)
    {
        // Five more ticks pass after the target is chosen, and the sixth strikes. Above is read
        // again then, because the item may have gone meanwhile; the projectile ends either way.
        if (++_targetingTicks <= ticksToAboveItem)
            return false;
        if (_targetCell->Above)
            Strike(*_targetCell->Above, coordinate, context);
        KillItem.Raise(true);
        return true;
    }

    const PetCell* cell = context.GetPetGrid().Get(coordinate);
    // Outside the grid it meets nothing and flies on.
    if (!cell)
        return false;
    // Checked before the rest, so a shield that can be hit covers the path items and the pet in
    // its cell.
    if (cell->Above && cell->Above->Type == PetItemType::BasicShield && cell->Above->CanBeHit())
    {
        KillItem.Raise(false);
        Strike(*cell->Above, coordinate, context);
        return true;
    }
    if (StrikePath(*cell, coordinate, context))
        return true;
    if (cell->Below)
    {
        context.Start(StrikeBelowAsync(*cell->Below, coordinate, context));
        // Read right after Start, so it is true only if the target accepted the hit without
        // waiting. On false the projectile flies on, and the pet and the item above in this cell
        // are not tried in this tick.
        return _hasStruck;
    }
    if (cell->Pet && cell->Pet->CanBeHit())
    {
        KillItem.Raise(true);
        Strike(*cell->Pet, coordinate, context);
        return true;
    }
    // Reached only when nothing else in the cell took the hit. The strike is left to later ticks,
    // which no longer look at other cells.
    if (cell->Above && cell->Above->CanBeHit())
        _targetCell = cell;
    return false;
}

void MatchProjectilePetItem::Strike(ZandorItem& target, GridCoordinate cell, IPetItemContext& context)
{
    context.Send(target, MakeHit(*this, cell));
}

Engine::Task<> MatchProjectilePetItem::StrikeBelowAsync(ZandorItem& target, GridCoordinate cell,
                                                        IPetItemContext& context)
{
    if (!co_await target.InteractAsync(MakeHit(*this, cell), context))
        co_return;
    _hasStruck = true;
    KillItem.Raise(true);
}

bool MatchProjectilePetItem::StrikePath(const PetCell& cell, GridCoordinate coordinate,
                                        IPetItemContext& context)
{
    // An empty lowest slot counts as an empty path. Otherwise the lowest of the three slots whose
    // item can be hit takes the strike, and those above it are spared.
    if (!cell.PathItems[0])
        return false;
    for (int slot = 0; slot < slotsInReach; ++slot)
    {
        ZandorItem* item = cell.PathItems[slot];
        if (!item || !item->CanBeHit())
            continue;
        // False is raised only for an item in slot 0 that takes no projectile damage, such as a
        // lock; the same item in slot 1 raises true.
        KillItem.Raise(slot > 0 || item->TakesProjectileDamage());
        Strike(*item, coordinate, context);
        return true;
    }
    return false;
}

} // namespace Vorsk::Switcher
