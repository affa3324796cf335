/*
 * Runs a mole's stay on the match-3 board, from landing to return. A spawn operation stores the
 * health it brought along and puts it in a randomly drawn cell. Later hits wear down a separate
 * counter, and when that runs out the stored value goes back to the pet board.
 */
#include "switcher/items/MoleSwitcherGridItem.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <variant>

namespace Vorsk::Switcher
{

MoleSwitcherGridItem::MoleSwitcherGridItem(GridItemConfig config)
    : GridItem(GridItemType::Mole, config, GridColor::None)
    , Health(PickHealth(config, {{GridItemConfig::Default, 3}}, "Invalid mole config."))
{
}

Engine::Task<> MoleSwitcherGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
    {
        if (const int* health = std::get_if<int>(&operation.Data))
            CachedMoleHealth = *health;
        JumpIn(context);
    }
    if (!IsHit(operation.Op))
        co_return;
    --Health;
    OnHit.Raise();
    if (Health > 0)
        co_return;
    // Without a pet board there is no such context, and the mole is simply removed.
    if (IPetInteractionContext* pet = context.GetPetInteractionContext())
        pet->ReturnMole(CachedMoleHealth);
    co_await context.RemoveItemAsync(*this);
}

void MoleSwitcherGridItem::JumpIn(IInteractionContext& context)
{
    CellGrid& grid = context.GetCellGrid();
    const GridCoordinate target = GetAnyValidStoneThrowItem(
        grid, context.GetRandom(), context.GetSpecialItemRegisters().ButterflyActiveTargets);
    if (!target.HasValue())
    {
        OnHit.Raise();
        return;
    }
    OnSpawn.Raise(target);
    PlaceAt(target);
    context.RemoveItemInstant(target);
    // The old occupant goes before the mole is entered here; the other way round, the removal
    // would find the mole.
    grid.Edit(target)->Item = this;
}

} // namespace Vorsk::Switcher
