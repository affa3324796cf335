#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Dropped by the pet board into the column below it. A power-up has to crack the shell before matches can
// open it.
class WalnutGridItem final : public GridItem
{
public:
    explicit WalnutGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    ZandorItem* Parent = nullptr; // who threw it
    Engine::Event<> OnHit;
    Engine::Event<> OnPreSpawn;
    // From, to, ticks, and whether it turned to another cell. Without a cell it flies off beyond the board.
    Engine::Event<GridCoordinate, GridCoordinate, int, bool> OnSpawn;

private:
    Engine::Task<> DropInAsync(GridCoordinate from, GridItemSpawnFromPetData thrown,
                               IInteractionContext& context);
};

} // namespace Vorsk::Switcher
