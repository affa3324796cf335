#include "switcher/items/StoneGridItem.h"

#include "switcher/items/ItemReactions.h"
#include "switcher/items/ThrownItems.h"

#include <variant>

namespace Vorsk::Switcher
{

StoneGridItem::StoneGridItem(GridItemConfig config)
    : GridItem(GridItemType::Stone, config, GridColor::None)
    , Health(PickHealth(
          config, {{GridItemConfig::Default, 1}, {GridItemConfig::Health1, 1}, {GridItemConfig::Health2, 2}},
          Refusal("Bad item configuration for stone: ", config)))
{
}

Engine::Task<> StoneGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    if (operation.Op == GridItemOp::SpawnedFromPet)
    {
        const auto& thrown = std::get<GridItemSpawnFromPetData>(operation.Data);
        NormalMoveToCellPosition(
            context, FreeSpaceFindingMode::StoneThrow, thrown.Tick, *this,
            [this, from = operation.InteractingCoordinate, thrower = thrown.CreatorType](
                GridCoordinate to, int ticks) { OnSpawn.Raise(from, to, ticks, thrower); },
            [this]
            {
                Health = 0;
                OnAbsoluteKill.Raise();
            });
    }
    else if (operation.Op == GridItemOp::Damage)
    {
        --Health;
        OnHit.Raise();
        if (Health < 1)
            co_await context.RemoveItemAsync(*this);
    }
}

} // namespace Vorsk::Switcher
