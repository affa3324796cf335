#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// The key of a lock on the pet board. It is dropped into the column below the lock, has to be brought down to
// the floor, and from there flies back to open its lock.
class LockObstacleKeyGridItem final : public GridItem
{
public:
    explicit LockObstacleKeyGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int) const override { return true; } // no hit does anything to it

    bool ReachedFloor = false;
    ZandorItem* Parent = nullptr; // the lock; null for a key that a level places itself, which opens nothing
    Engine::Event<> OnFlyAway;
    Engine::Event<GridCoordinate> OnPreSpawn;
    Engine::Event<GridCoordinate, GridCoordinate, int, bool> OnSpawn; // from, to, ticks, whether it turned

private:
    Engine::Task<> FlyToLockAsync(IInteractionContext& context);
    Engine::Task<> DropInAsync(GridCoordinate from, GridItemSpawnFromPetData thrown,
                               IInteractionContext& context);
};

} // namespace Vorsk::Switcher
